#pragma once

#include "device_model/ListedValueParameter.h"

/// A set of flags. The list names bits; a bit that it doesn't name may be set, too.
class CBitEnumParameter final : public CListedValueParameter
{
public:
    CBitEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    void ApplyDefaultValue() override;

private:
    bool IsAllowed(std::uint32_t) const override { return true; }
};
