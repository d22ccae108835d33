#include "device_model/ui/DeviceModelUILayoutDescription.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/ui/SharedUITags.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"

void CDeviceModelUILayoutDescription::AddParameterControl(std::uint32_t controlId, const CPrimitiveParameter& parameter,
                                                          std::u16string_view label)
{
    const EValueType type = parameter.GetTypeCode();
    const std::u16string tag = CConversions::long_to_string(parameter.GetId());
    const std::u16string text =
        label.empty() ? GetLanguageText(parameter.GetLabelKey()).ToString() : std::u16string(label);

    if (IsIndex(type) || IsEnumeration(type)) {
        AddComboBoxControl(controlId, tag, text);
    } else if (IsBitEnumeration(type)) {
        CSharedUITags::AddBitEnumerators(AddBitEnumeratedControl(controlId, tag, text),
                                         static_cast<const CBitEnumParameter&>(parameter));
    } else if (type == EValueType::PackedAscii) {
        AddPackedAsciiControl(controlId, tag, text);
    } else if (type == EValueType::Ascii) {
        AddTextControl(controlId, tag, text);
    } else if (type == EValueType::Date) {
        AddDatePickerControl(controlId, tag, text);
    } else if (type != EValueType::BitString && type != EValueType::OctetString) {
        AddNumericControl(controlId, tag, text);
    }
}
