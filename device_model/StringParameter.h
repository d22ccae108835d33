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
    /// A new text is empty: its bytes are 0.
    void ApplyDefaultValue() override {}
};
