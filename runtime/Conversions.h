#pragma once

#include "platform/com/Result.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Converts numbers, truth values and bytes to texts and back.
///
/// Numbers are read and written as the C library does in its own locale: blanks in front are skipped, and base 16
/// allows "0x". With base 0, "0x" means hexadecimal, a leading 0 octal, and everything else decimal. Empty or
/// inconsistent input throws a `std::invalid_argument`. A malformed or too large number throws a `std::runtime_error`.
class CConversions
{
public:
    static std::int32_t to_long(std::u16string_view text, int base = 10);
    static int to_int(std::u16string_view text, int base = 10) { return to_long(text, base); }
    static std::uint32_t to_ulong(std::u16string_view text, int base = 10);
    static unsigned to_uint(std::u16string_view text, int base = 10) { return to_ulong(text, base); }
    static std::uint16_t to_ushort(std::u16string_view text, int base = 10);
    static std::uint8_t to_byte(std::u16string_view text, int base = 10);
    static double to_double(std::u16string_view text);

    /// Accepts "0", "1", "false", "true" and the empty text, which is false.
    static bool to_bool(std::u16string_view text);

    /// Each byte has two hexadecimal digits.
    static std::vector<std::uint8_t> to_byte_array(std::u16string_view text, bool removeBlanks = false);
    static std::u16string bytes_to_hex_string(std::span<const std::uint8_t> bytes);

    static std::u16string bool_to_string(bool value);
    static std::u16string variant_bool_to_string(VariantBool value);
    static std::u16string long_to_string(std::int32_t value);
    static std::u16string ulong_to_string(std::uint32_t value);
    static std::u16string int_to_string(int value) { return long_to_string(value); }
    static std::u16string uint_to_string(unsigned value) { return ulong_to_string(value); }
    /// Writes enough digits to read the same value again.
    static std::u16string double_to_string(double value);
};
