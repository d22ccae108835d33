#pragma once

#include "interfaces/UpdateUI.h"
#include "ui/common/controls/ControlBase.h"

/// A window part that lives longer than the pages that show it. The controller keeps it.
class CustomDialog : public QWidget
{
public:
    /// A notification of the core.
    virtual void UpdateUI(UpdateCode, const std::u16string& /*text*/) {}
};

/// Shows a dialog at its place on a page; its tag is the dialog's id. The dialog moves to the page that shows it last.
class CFdtCustomDialogControl : public CFdtControlBase
{
public:
    CFdtCustomDialogControl(const ControlDescription& description, CApplicationViewBase& view,
                            IUIController* controller);
    /// Hands the dialog back.
    ~CFdtCustomDialogControl() override;

protected:
    void ApplyData(const ControlData&) override {}
    void showEvent(QShowEvent* event) override;

private:
    CustomDialog* FindDialog() const;

    const std::int32_t m_dialogId;
};
