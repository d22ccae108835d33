#pragma once

#include "device_model/ListedValueParameter.h"

/// Holds a set of flags. The list gives names to bits, but other bits can be set, too.
class CBitEnumParameter final : public CListedValueParameter
{
public:
    CBitEnumParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    void ApplyDefaultValue() override;

private:
    bool IsAllowed(std::uint32_t) const override { return true; }
};
