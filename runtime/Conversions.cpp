/*
 * Converts texts to numbers and back with strict checks. The integer readers share ParseInteger,
 * which yields a sign and a 64-bit magnitude; each target type then applies its own limit. Byte
 * arrays are read pair by pair through to_long.
 */
#include "runtime/Conversions.h"

#include "platform/text/Numbers.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace {

[[noreturn]] void ThrowNotValid()
{
    throw std::runtime_error("Input format is not valid");
}

[[noreturn]] void ThrowOutOfRange()
{
    throw std::runtime_error("Value is out of range");
}

// An overflow also counts as a failed parse, so it is tested first; otherwise it would be reported
// as a malformed number.
template <typename Number>
Number ValueOf(const ParsedNumber<Number>& number)
{
    if (number.error == std::errc::result_out_of_range)
        ThrowOutOfRange();
    if (!number)
        ThrowNotValid();
    return number.value;
}

std::u16string_view SkipWhiteSpace(std::u16string_view text)
{
    if (text.empty())
        throw std::invalid_argument("Input is empty");
    // For a text of blanks only, the search returns npos. The minimum turns that into the size, so
    // substr returns an empty view and does not throw.
    return text.substr(std::min(text.find_first_not_of(u" \t\n\v\f\r"), text.size()));
}

struct SignedInteger
{
    bool isNegative;
    std::uint64_t magnitude;
};

/// Reads an integer as the C library does, before it is converted to its type.
SignedInteger ParseInteger(std::u16string_view text, int base)
{
    text = SkipWhiteSpace(text);
    const bool isNegative = text.starts_with(u'-');
    if (isNegative || text.starts_with(u'+'))
        text.remove_prefix(1);
    const bool isHexadecimal = text.starts_with(u"0x") || text.starts_with(u"0X");
    // With base 0, "0x1F" is read with base 16 as 31, "017" with base 8 as 15, and "17" with base
    // 10.
    if (base == 0)
        base = isHexadecimal ? 16 : text.starts_with(u'0') ? 8 : 10;
    if (base == 16 && isHexadecimal)
        text.remove_prefix(2);
    return {isNegative, ValueOf(ParseNumber<std::uint64_t>(text, base))};
}

template <typename Integer>
Integer ToSmaller(std::uint32_t value)
{
    if (value > std::numeric_limits<Integer>::max())
        ThrowOutOfRange();
    return static_cast<Integer>(value);
}

} // namespace

std::int32_t CConversions::to_long(std::u16string_view text, int base)
{
    const auto [isNegative, magnitude] = ParseInteger(text, base);
    const std::uint64_t largest = std::numeric_limits<std::int32_t>::max();
    // The flag counts as 1, which allows 2147483648 behind a minus sign but only 2147483647
    // without one.
    if (magnitude > largest + isNegative)
        ThrowOutOfRange();
    // Negating in 64 bits avoids an overflow for the smallest value, -2147483648.
    const auto value = static_cast<std::int64_t>(magnitude);
    return static_cast<std::int32_t>(isNegative ? -value : value);
}

std::uint32_t CConversions::to_ulong(std::u16string_view text, int base)
{
    if (text.starts_with(u'-'))
        ThrowNotValid();
    const auto [isNegative, magnitude] = ParseInteger(text, base);
    if (magnitude > std::numeric_limits<std::uint32_t>::max())
        ThrowOutOfRange();
    // Only a minus sign behind a blank gets here. The number then wraps around, as in the C library.
    return static_cast<std::uint32_t>(isNegative ? 0 - magnitude : magnitude);
}

std::uint16_t CConversions::to_ushort(std::u16string_view text, int base)
{
    // A wrapped negative number, such as 4294967295 from " -1", is too large here and throws.
    return ToSmaller<std::uint16_t>(to_ulong(text, base));
}

std::uint8_t CConversions::to_byte(std::u16string_view text, int base)
{
    return ToSmaller<std::uint8_t>(to_ulong(text, base));
}

double CConversions::to_double(std::u16string_view text)
{
    text = SkipWhiteSpace(text);
    // In "+-5" the plus sign stays, because removing it would leave the valid number -5.
    if (text.starts_with(u'+') && !text.starts_with(u"+-"))
        text.remove_prefix(1);
    return ValueOf(ParseNumber<double>(text));
}

bool CConversions::to_bool(std::u16string_view text)
{
    if (text == u"1" || text == u"true")
        return true;
    if (text.empty() || text == u"0" || text == u"false")
        return false;
    ThrowNotValid();
}

std::vector<std::uint8_t> CConversions::to_byte_array(std::u16string_view text, bool removeBlanks)
{
    std::u16string digits(text);
    if (removeBlanks)
        std::erase(digits, u' ');
    // The length is checked after the blanks are gone: "0A 1F" has five characters but passes as
    // "0A1F" when removeBlanks is set.
    if (digits.size() % 2 != 0)
        throw std::invalid_argument("Invalid argument at CConversions::to_byte_array");

    std::vector<std::uint8_t> bytes;
    bytes.reserve(digits.size() / 2);
    for (std::size_t i = 0; i < digits.size(); i += 2) {
        // A pair may also consist of a blank or a sign and one digit.
        bytes.push_back(static_cast<std::uint8_t>(to_long(std::u16string_view(digits).substr(i, 2), 16)));
    }
    return bytes;
}

std::u16string CConversions::bytes_to_hex_string(std::span<const std::uint8_t> bytes)
{
    constexpr std::u16string_view digits = u"0123456789ABCDEF";
    std::u16string text;
    text.reserve(2 * bytes.size());
    for (const std::uint8_t byte : bytes) {
        // The high half comes first: 0x2F gives "2" and then "F".
        text += digits[byte >> 4];
        text += digits[byte & 0x0F];
    }
    return text;
}

std::u16string CConversions::bool_to_string(bool value)
{
    return value ? u"1" : u"0";
}

std::u16string CConversions::variant_bool_to_string(VariantBool value)
{
    return value == VARIANT_TRUE ? u"VARIANT_TRUE" : u"VARIANT_FALSE";
}

std::u16string CConversions::long_to_string(std::int32_t value)
{
    return PrintNumber(value);
}

std::u16string CConversions::ulong_to_string(std::uint32_t value)
{
    return PrintNumber(value);
}

std::u16string CConversions::double_to_string(double value)
{
    // A double needs at most 17 significant digits to be read back unchanged, so 18 are enough.
    return PrintNumber(value, std::chars_format::general, 18);
}
