#pragma once

#include "device_model/ListedValueParameter.h"

/// A set of flags. The list names bits; a bit that it doesn't name may be set, too.
class CBitEnumParameter final : public CListedValueParameter
{
public:
    CBitEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    void ApplyDefaultValue() override;

private:
    std::u16string_view GetRefusal(std::uint32_t value) const override;
};
