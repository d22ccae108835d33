#pragma once

#include "device_model/ListedValueParameter.h"

/// Holds a number that must be one of the listed values.
class CEnumParameter final : public CListedValueParameter
{
public:
    CEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    void ApplyDefaultValue() override;
    bool IsValueDefined(std::uint32_t value) const { return FindValue(value) != nullptr; }
    std::u16string GetCurrentValueDescription(ImageView view = ImageView::Working) const
    {
        return GetValueDescription(GetCurrentValue(view));
    }
    /// Returns the position of the current value in the list, or 0 when it isn't listed.
    std::size_t GetCurrentValueIndex() const;

private:
    bool IsAllowed(std::uint32_t value) const override { return IsValueDefined(value); }
};
