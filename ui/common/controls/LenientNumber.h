#pragma once

#include <cstdint>
#include <string_view>

/// Returns the number at the start of the text, or 0. A number that is too large becomes the largest one. "-1" becomes
/// 4294967295, which callers with signed values read as -1 again.
std::uint32_t TextToULong(std::u16string_view text);
