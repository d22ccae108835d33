#pragma once

#include "device_model/PrimitiveParameter.h"

/// A text of fixed length: packed ASCII, ASCII, bits as "0" and "1", or bytes as hexadecimal digits.
class CStringParameter final : public CPrimitiveParameter
{
public:
    CStringParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    /// As the definition says: characters, bits or bytes.
    std::uint32_t GetLength() const { return GetAttributes().length; }

    /// Without the zero characters that fill an ASCII field.
    std::u16string GetEngineeringValue() const override;
    /// The text without what the user is just editing.
    std::u16string GetStoredValue() const;
    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;
    /// Throws a standard exception when the definition has a text that doesn't fit. Without one, the bytes stay 0.
    void ApplyDefaultValue() override;
};
