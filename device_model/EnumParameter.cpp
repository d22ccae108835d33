#include "device_model/EnumParameter.h"

#include <algorithm>

CEnumParameter::CEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CListedValueParameter(memory, definition)
{
}

void CEnumParameter::ApplyDefaultValue()
{
    const EnumValues values = GetEnumValues();
    const double first = values.empty() ? 0 : values.front().value;
    GetValueWrapper().SetNumber(GetAttributes().defaultValue.value_or(first));
}

std::size_t CEnumParameter::GetCurrentValueIndex() const
{
    const EnumValues values = GetEnumValues();
    const auto current = std::ranges::find(values, GetCurrentValue(), &CPossibleEnumValue::value);
    return current == values.end() ? 0 : current - values.begin();
}
