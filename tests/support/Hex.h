#pragma once

#include "runtime/Conversions.h"

/// Bytes as they are easy to read and to compare.
inline std::vector<std::uint8_t> FromHex(std::u16string_view text)
{
    return CConversions::to_byte_array(text);
}

inline std::u16string ToHex(std::span<const std::uint8_t> bytes)
{
    return CConversions::bytes_to_hex_string(bytes);
}
