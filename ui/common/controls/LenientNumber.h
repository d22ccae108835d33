#pragma once

#include <cstdint>
#include <string_view>

/// The number at the start of the text; 0 without one. A number that is too large is the largest one, and "-1" reads
/// as 4294967295, which is -1 again where the value is signed.
std::uint32_t TextToULong(std::u16string_view text);
