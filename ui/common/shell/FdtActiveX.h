#pragma once

#include "interfaces/HostedWindow.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "platform/com/ComObject.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/shell/Controller.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/TextProvider.h"

#include <QPointer>
#include <memory>

/// What tells one control library from another.
struct ControlIdentity
{
    Guid classId;
    std::u16string_view progId;
    std::u16string_view name;
};

/// The control that a frame creates: speaks with frame and core, and owns the window, its areas and the edit model.
class CUICtrl : public ComObject<IDtmActiveXControl, IHostedWindow, IUpdateUI>
{
public:
    CUICtrl(const ControlIdentity& identity, std::unique_ptr<IUIEditModel> editModel);
    ~CUICtrl() override;

    HRESULT CreateIn(QWidget* parent, QWidget** window) override;
    HRESULT Init(const Text& invokeId, const Text& functionCall, IDtm* dtm, VariantBool* result) override;
    HRESULT PrepareToRelease(VariantBool* result) override;
    HRESULT Update(UpdateCode code, const Text& text) override;

private:
    const ControlIdentity& m_identity;
    Dispatcher m_dispatcher;
    CTextProvider m_texts;
    CUIController m_controller;
    std::unique_ptr<IUIEditModel> m_editModel;
    QPointer<QWidget> m_window;
};
