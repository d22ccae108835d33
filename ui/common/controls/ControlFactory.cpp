#include "ui/common/controls/ControlFactory.h"

#include "ui/common/controls/ButtonControl.h"
#include "ui/common/controls/ChoiceControls.h"
#include "ui/common/controls/CustomDialogControl.h"
#include "ui/common/controls/DatePickerControl.h"
#include "ui/common/controls/DropDownControls.h"
#include "ui/common/controls/FloatBarControl.h"
#include "ui/common/controls/IPAddressControl.h"
#include "ui/common/controls/ImageControl.h"
#include "ui/common/controls/Indicators.h"
#include "ui/common/controls/LabelButtonControl.h"
#include "ui/common/controls/NumericControl.h"
#include "ui/common/controls/StaticControl.h"
#include "ui/common/controls/TextControl.h"
#include "ui/common/controls/TextLabels.h"

#include <algorithm>
#include <iterator>

namespace {

/// Buttons, pictures and plain texts have none, so they can't show the one of the stored data set either.
enum class HasValue
{
    No,
    Yes,
};

/// A kind of control, by the name that its element has in a layout description.
struct ControlKind
{
    std::u16string_view name;
    std::unique_ptr<CFdtControlBase> (*make)(const ControlDescription&, IApplicationView&, IUIController*);
    HasValue hasValue = HasValue::Yes;
};

template <typename Control>
constexpr ControlKind KindOf(std::u16string_view name, HasValue hasValue = HasValue::Yes)
{
    return {name,
            [](const ControlDescription& description, IApplicationView& view,
               IUIController* controller) -> std::unique_ptr<CFdtControlBase> {
                return std::make_unique<Control>(description, view, controller);
            },
            hasValue};
}

/// Returns null when there is no picture to show.
std::unique_ptr<CFdtControlBase> MakeImage(const ControlDescription& description, IApplicationView& view,
                                           IUIController* controller)
{
    auto image = std::make_unique<CFdtImageControl>(description, view, controller);
    return image->HasImage() ? std::move(image) : nullptr;
}

constexpr ControlKind kinds[] = {
    // Fields
    KindOf<CFdtTextControl>(Ui::Control::Text),
    KindOf<CFdtPackedAsciiControl>(Ui::Control::PackedAscii),
    KindOf<CFdtEnumTextControl>(Ui::Control::EnumText),
    KindOf<CFdtNumericControl>(Ui::Control::Numeric),
    KindOf<CFdtDatePickerControl>(Ui::Control::DatePicker),
    KindOf<CFdtIPAddressControl>(Ui::Control::IPAddress),
    KindOf<CFdtBitEnumeratedControl>(Ui::Control::BitEnumerated),
    KindOf<CFdtOptionControl>(Ui::Control::Option),
    KindOf<CFdtComboBoxControl>(Ui::Control::ComboBox),
    KindOf<CFdtCustomComboBoxControl>(Ui::Control::CustomComboBox),
    // Values that can only be read
    KindOf<CFdtAnalogDisplayControl>(Ui::Control::AnalogDisplay),
    KindOf<CFdtBitControl>(Ui::Control::Bit),
    KindOf<CFdtLEDControl>(Ui::Control::LED),
    KindOf<CFdtLEDControl2>(Ui::Control::LED2),
    KindOf<CFdtFloatBarControl>(Ui::Control::FloatBar),
    // What has no value
    KindOf<CFdtButtonControl>(Ui::Control::Button, HasValue::No),
    KindOf<CFdtLabelButtonControl>(Ui::Control::LabelButton, HasValue::No),
    KindOf<CFdtCustomDialogControl>(Ui::Control::CustomDialog, HasValue::No),
    KindOf<CFdtCaptionControl>(Ui::Control::Caption, HasValue::No),
    KindOf<CFdtStaticTextControl>(Ui::Control::StaticText, HasValue::No),
    KindOf<CFdtStaticControl>(Ui::Control::Static, HasValue::No),
    {Ui::Control::Image, MakeImage, HasValue::No},
};

} // namespace

std::unique_ptr<CFdtControlBase> CFdtControlFactory::CreateControl(const Xml::Node& element, IApplicationView& view,
                                                                   IUIController* controller)
{
    if (!element.IsElement())
        return nullptr;
    const auto kind = std::ranges::find(kinds, element.Name(), &ControlKind::name);
    if (kind == std::end(kinds))
        return nullptr;
    ControlDescription description(element);
    if (kind->hasValue == HasValue::No)
        description.showInstanceDatasetIcon = false;
    return kind->make(description, view, controller);
}
