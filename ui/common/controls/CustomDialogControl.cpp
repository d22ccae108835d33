#include "ui/common/controls/CustomDialogControl.h"

#include "runtime/Conversions.h"
#include "ui/common/controls/UIController.h"

CFdtCustomDialogControl::CFdtCustomDialogControl(const ControlDescription& description, IApplicationView& view,
                                                 IUIController* controller)
    : CFdtControlBase(description, view, controller), m_dialogId(CConversions::to_long(description.tag))
{
    if (const CustomDialog* const dialog = FindDialog())
        resize(dialog->size());
}

CFdtCustomDialogControl::~CFdtCustomDialogControl()
{
    CustomDialog* const dialog = FindDialog();
    if (dialog && dialog->parent() == this)
        dialog->setParent(nullptr);
}

CustomDialog* CFdtCustomDialogControl::FindDialog() const
{
    return GetController() ? GetController()->FindDialog(m_dialogId) : nullptr;
}

void CFdtCustomDialogControl::showEvent(QShowEvent*)
{
    if (CustomDialog* const dialog = FindDialog()) {
        dialog->setParent(this);
        dialog->move(0, 0);
        dialog->show();
    }
}
