#include "ui/common/controls/CustomDialogControl.h"

#include "runtime/Conversions.h"
#include "ui/common/controls/UIController.h"

#include <utility>

namespace {

/// With a tag, the page would read the parameter of that number.
ControlDescription WithTagAsId(ControlDescription description)
{
    description.controlId = CConversions::to_long(std::exchange(description.tag, {}));
    return description;
}

} // namespace

CFdtCustomDialogControl::CFdtCustomDialogControl(const ControlDescription& description, IApplicationView& view,
                                                 IUIController* controller)
    : CFdtControlBase(WithTagAsId(description), view, controller)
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
    return GetController() ? GetController()->FindDialog(GetControlId()) : nullptr;
}

void CFdtCustomDialogControl::showEvent(QShowEvent*)
{
    if (CustomDialog* const dialog = FindDialog()) {
        dialog->setParent(this);
        dialog->move(0, 0);
        dialog->show();
    }
}
