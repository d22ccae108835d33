#pragma once

#include "device_model/PrimitiveParameter.h"

/// A date between 1900 and 2155. Its text is "2021-07-15".
class CDateParameter final : public CPrimitiveParameter
{
public:
    CDateParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    std::u16string GetEngineeringValue() const override;
    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;
    void ApplyDefaultValue() override;
};
