#pragma once

#include "device_model/PrimitiveParameter.h"

/// Holds a text of fixed length: packed ASCII, ASCII, bits as "0" and "1", or bytes as hexadecimal digits.
class CStringParameter final : public CPrimitiveParameter
{
public:
    CStringParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    /// Returns the length as the definition gives it: in characters, bits or bytes.
    std::uint32_t GetLength() const { return GetAttributes().length; }

    /// Returns the bytes of a text, or nothing when it doesn't fit.
    std::optional<ValueBytes> Encode(std::u16string_view text) const;
    /// A file has no room for what is known. There, zeros are a text that nobody knows, so a known one that is empty
    /// becomes a blank.
    ValueBytes GetSavedValue() const override;
    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;
    /// Throws a standard exception when the default text doesn't fit. Without a default text, the bytes stay 0.
    void ApplyDefaultValue() override;

private:
    /// Returns the text without the zeros that fill an ASCII field.
    std::u16string PrintValue(ImageView view) const override;
};
