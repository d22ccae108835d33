#pragma once

#include "device_model/ListedValueParameter.h"

/// A number that is one of its listed values.
class CEnumParameter final : public CListedValueParameter
{
public:
    CEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    void ApplyDefaultValue() override;
    bool IsValueDefined(std::uint32_t value) const { return FindValue(value) != nullptr; }
    std::u16string GetCurrentValueDescription() const { return GetValueDescription(GetCurrentValue()); }
    /// The position of the current value in the list; 0 when it is not listed.
    std::size_t GetCurrentValueIndex() const;

private:
    bool IsAllowed(std::uint32_t value) const override { return IsValueDefined(value); }
};
