#pragma once

#include "interfaces/HostedWindow.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "platform/com/ComObject.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/TextProvider.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/shell/UIEditModel.h"

#include <QPointer>
#include <deque>
#include <memory>

class CControlWindow;

/// What tells one control library from another.
struct ControlIdentity
{
    Guid classId;
    /// The program id without a version. The core also uses it to identify the control.
    std::u16string_view progId;
};

/// The control that a frame creates. It talks to the frame and the core, and owns the window and the edit model.
class CUICtrl : public ComObject<IDtmActiveXControl, IHostedWindow, IUpdateUI>
{
public:
    CUICtrl(const ControlIdentity& identity, std::unique_ptr<IUIEditModel> editModel);
    ~CUICtrl() override;

    HRESULT CreateIn(QWidget* parent, QWidget** window) override;
    /// Fails without a window. A data set that others have locked can still be viewed.
    HRESULT Init(const Text& invokeId, const Text& functionCall, IDtm* dtm, VariantBool* result) override;
    /// May ask the user, who can refuse. Without a window, no question is asked and unsaved changes are lost.
    HRESULT PrepareToRelease(VariantBool* result) override;
    HRESULT Update(UpdateCode code, const Text& text) override;

private:
    bool Start(const Text& functionCall, IDtm* dtm);
    void ShowInstance();
    bool MayClose();
    void OnWindowDeleted();
    /// Ends the session with the core. Does nothing when it has ended already.
    void Detach();

    const ControlIdentity& m_identity;
    Dispatcher m_dispatcher;
    CTextProvider m_texts;
    CUIController m_controller;
    const std::unique_ptr<IUIEditModel> m_editModel;
    QPointer<CControlWindow> m_window;
    /// Set from `Init` until the control is released.
    ComPtr<IDTMBaseServices> m_services;
    Text m_invokeId;
    /// What the core has told, and the controller hasn't heard yet.
    std::deque<UpdateNote> m_notes;
};
