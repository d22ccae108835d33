/*
 * Sets the flags to their default value, or clears them all when none is defined.
 */
#include "device_model/BitEnumParameter.h"

CBitEnumParameter::CBitEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CListedValueParameter(memory, definition)
{
}

void CBitEnumParameter::ApplyDefaultValue()
{
    GetValueWrapper().SetNumber(GetAttributes().defaultValue.value_or(0));
}
