#pragma once

#include "interfaces/UpdateUI.h"
#include "ui/common/controls/ControlBase.h"

/// A part of the window that outlives the pages that show it. The controller keeps it.
class CustomDialog : public QWidget
{
public:
    /// Called for each notification from the core.
    virtual void UpdateUI(UpdateCode, const std::u16string& /*text*/) {}
};

/// Shows a dialog on a page. The control has the dialog's id, which the page gives as its tag. A dialog is always on
/// the page that showed it last.
class CFdtCustomDialogControl : public CFdtControlBase
{
public:
    CFdtCustomDialogControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);
    /// Gives the dialog back to the controller.
    ~CFdtCustomDialogControl() override;

protected:
    void ApplyData(const ControlData&) override {}
    void showEvent(QShowEvent* event) override;

private:
    CustomDialog* FindDialog() const;
};
