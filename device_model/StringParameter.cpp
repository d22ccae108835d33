#include "device_model/StringParameter.h"

#include "platform/text/Characters.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <stdexcept>

namespace {

/// Says what is wrong with a text. It is empty when the text was encoded.
using EncodingError = std::optional<std::u16string>;

struct TextEncoding
{
    EValueType type;
    /// Returns how many bytes a text of this length takes.
    std::size_t (*getSize)(std::uint32_t length);
    std::u16string (*decode)(const ValueBytes& bytes, std::uint32_t length);
    EncodingError (*encode)(std::u16string text, std::uint32_t length, ValueBytes& bytes);
};

std::u16string LengthError(std::uint32_t length)
{
    return Format(GetLanguageText(TextKey{u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED"}), length);
}

// Packed ASCII has the characters from blank to underscore. Each takes six bits, so four of them fit into three bytes.

std::size_t GetPackedSize(std::uint32_t length)
{
    if (length % 4 != 0)
        throw std::range_error(ToUtf8(GetLanguageText(TextKey{u"EDMERROR_INVALID_PACKED_ASCII_STRING_LENGTH"})));
    return length / 4 * 3;
}

std::u16string DecodePacked(const ValueBytes& bytes, std::uint32_t)
{
    // The field was never written. Its bytes would spell "@@@@".
    if (std::ranges::all_of(bytes, [](std::uint8_t byte) { return byte == 0; }))
        return {};

    std::u16string text;
    for (auto group = bytes.begin(); group != bytes.end(); group += 3) {
        const std::uint32_t bits = group[0] << 16 | group[1] << 8 | group[2];
        for (int shift = 18; shift >= 0; shift -= 6) {
            const char16_t code = bits >> shift & 0x3F;
            text += code < 32 ? static_cast<char16_t>(code + 64) : code;
        }
    }
    return std::u16string(CStringUtilities::TrimRight(text));
}

EncodingError EncodePacked(std::u16string text, std::uint32_t length, ValueBytes& bytes)
{
    const std::size_t groups = (text.size() + 3) / 4;
    if (groups * 4 > length)
        return LengthError(length);
    std::ranges::transform(text, text.begin(), ToAsciiUpper);
    if (!std::ranges::all_of(text, [](char16_t character) { return character >= u' ' && character <= u'_'; }))
        return GetLanguageText(TextKey{u"EDMERROR_INVALID_PACKED_ASCII_STRING"}).ToString();

    text.resize(length, u' ');
    auto byte = bytes.begin();
    for (std::size_t i = 0; i < length; i += 4) {
        std::uint32_t bits = 0;
        for (std::size_t j = i; j < i + 4; ++j)
            bits = bits << 6 | (text[j] & 0x3F);
        *byte++ = static_cast<std::uint8_t>(bits >> 16);
        *byte++ = static_cast<std::uint8_t>(bits >> 8);
        *byte++ = static_cast<std::uint8_t>(bits);
    }
    return std::nullopt;
}

// ASCII takes one byte for each character. Zeros fill the field, and devices leave 0xFF in places that were never
// written.

std::size_t GetAsciiSize(std::uint32_t length)
{
    return length;
}

std::u16string DecodeAscii(const ValueBytes& bytes, std::uint32_t)
{
    std::u16string text(bytes.begin(), std::ranges::find(bytes, 0));
    std::erase(text, u'\xFF');
    return std::u16string(CStringUtilities::TrimRight(text));
}

EncodingError EncodeAscii(std::u16string text, std::uint32_t length, ValueBytes& bytes)
{
    if (text.size() > length)
        return LengthError(length);
    if (!std::ranges::all_of(text, [](char16_t character) { return character <= 0xFF; }))
        return GetLanguageText(TextKey{u"EDMERROR_INVALID_ASCII_STRING"}).ToString();
    std::ranges::copy(text, bytes.begin());
    return std::nullopt;
}

// A bit string has a character "0" or "1" for each bit. The highest bit of a byte comes first.

std::size_t GetBitSize(std::uint32_t length)
{
    return (length + 7) / 8;
}

std::u16string DecodeBits(const ValueBytes& bytes, std::uint32_t length)
{
    std::u16string text(length, u'0');
    for (std::size_t i = 0; i < length; ++i) {
        if (bytes.data()[i / 8] & 0x80 >> i % 8)
            text[i] = u'1';
    }
    return text;
}

EncodingError EncodeBits(std::u16string text, std::uint32_t length, ValueBytes& bytes)
{
    if (text.size() != length)
        return LengthError(length);
    if (text.find_first_not_of(u"01") != std::u16string::npos)
        return GetLanguageText(TextKey{u"EDMERROR_INVALID_BIT_STRING_FORMAT"}).ToString();
    for (std::size_t i = 0; i < length; ++i) {
        if (text[i] == u'1')
            bytes.data()[i / 8] |= 0x80 >> i % 8;
    }
    return std::nullopt;
}

// An octet string has two hexadecimal digits for each byte.

std::u16string DecodeOctets(const ValueBytes& bytes, std::uint32_t)
{
    return CConversions::bytes_to_hex_string(bytes);
}

EncodingError EncodeOctets(std::u16string text, std::uint32_t length, ValueBytes& bytes)
{
    if (text.size() != 2 * std::size_t(length))
        return LengthError(length);
    if (text.find_first_not_of(u"0123456789ABCDEFabcdef") != std::u16string::npos)
        return GetLanguageText(TextKey{u"FF_OCTET_PARAMETER_INVALID_FORMAT"}).ToString();
    bytes = ValueBytes(CConversions::to_byte_array(text));
    return std::nullopt;
}

constexpr TextEncoding encodings[] = {
    {EValueType::PackedAscii, GetPackedSize, DecodePacked, EncodePacked},
    {EValueType::Ascii, GetAsciiSize, DecodeAscii, EncodeAscii},
    {EValueType::BitString, GetBitSize, DecodeBits, EncodeBits},
    {EValueType::OctetString, GetAsciiSize, DecodeOctets, EncodeOctets},
};

const TextEncoding& GetEncoding(EValueType type)
{
    return *std::ranges::find(encodings, type, &TextEncoding::type);
}

} // namespace

CStringParameter::CStringParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CPrimitiveParameter(memory, definition, GetEncoding(definition.type).getSize(definition.attributes.length))
{
}

std::u16string CStringParameter::PrintValue(ImageView view) const
{
    return GetEncoding(GetTypeCode()).decode(GetValueWrapper().GetBytes(view), GetLength());
}

std::optional<ValueBytes> CStringParameter::Encode(std::u16string_view text) const
{
    ValueBytes bytes(GetSize());
    const auto error = GetEncoding(GetTypeCode()).encode(std::u16string(text), GetLength(), bytes);
    return error ? std::nullopt : std::optional(bytes);
}

ValueBytes CStringParameter::GetSavedValue() const
{
    const ValueBytes value = GetRawValue();
    const bool isKnownToBeEmpty = IsKnown() && value == ValueBytes(GetSize());
    return isKnownToBeEmpty ? Encode(u" ").value_or(value) : value;
}

std::optional<std::u16string> CStringParameter::SetFromEngineeringValue(std::u16string_view text)
{
    // Devices fill their fields in different ways, so other bytes may stand for the same text. These stay as they are.
    // But the zeros of a text that was never read would be "@@@@" in the device.
    const bool isUnread = GetMemory().GetDataSetKind() == DataSetKind::Online && !IsKnown();
    if (!isUnread && text == GetEngineeringValue())
        return std::nullopt;

    ValueBytes bytes(GetSize());
    auto error = GetEncoding(GetTypeCode()).encode(std::u16string(text), GetLength(), bytes);
    if (!error)
        GetValueWrapper().EditBytes(bytes);
    return error;
}

void CStringParameter::ApplyDefaultValue()
{
    if (GetAttributes().defaultText.empty())
        return;
    if (const auto error = SetFromEngineeringValue(GetAttributes().defaultText))
        throw std::invalid_argument(ToUtf8(*error));
}
