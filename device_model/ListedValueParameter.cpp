#include "device_model/ListedValueParameter.h"

#include "platform/text/Numbers.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>

static constexpr std::u16string_view unknownValue = TextKey{u"UNKNOWN_VALUE"}.key;

CListedValueParameter::CListedValueParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CPrimitiveParameter(memory, definition), m_values(&definition.attributes.values)
{
}

void CListedValueParameter::SetEnumValues(const EnumValues& values)
{
    m_values = &values;
}

std::u16string CListedValueParameter::GetValueDescription(std::uint32_t value) const
{
    const CPossibleEnumValue* listed = FindValue(value);
    return ExpandKey(listed ? listed->description : unknownValue, GetName());
}

std::u16string CListedValueParameter::GetValueHelp(std::uint32_t value) const
{
    const CPossibleEnumValue* listed = FindValue(value);
    return ExpandKey(listed ? listed->help : unknownValue, GetName());
}

std::u16string CListedValueParameter::PrintValue(ImageView view) const
{
    return PrintNumber(GetCurrentValue(view));
}

std::optional<std::u16string> CListedValueParameter::SetFromEngineeringValue(std::u16string_view text)
{
    const auto refuse = [](std::u16string_view key) { return GetLanguageText(key).ToString(); };
    if (text.empty())
        return refuse(TextKey{u"ENUMPARAMETER_EMPTY_STRING"});

    const auto number = ParseNumber<std::uint32_t>(text);
    if (!number || number.value > GetValueWrapper().GetType().maximum)
        return refuse(TextKey{u"ENUMPARAMETER_INVALID_VALUE"});
    if (!IsAllowed(number.value))
        return refuse(TextKey{u"ENUMPARAMETER_VALUE_NOT_DEFINED"});

    GetValueWrapper().SetUInt32(number.value);
    return std::nullopt;
}

const CPossibleEnumValue* CListedValueParameter::FindValue(std::uint32_t value) const
{
    const EnumValues values = GetEnumValues();
    const auto listed = std::ranges::find(values, value, &CPossibleEnumValue::value);
    return listed == values.end() ? nullptr : &*listed;
}
