#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Records of partial stroke tests, as users read them.

/// "1(Passed)"
std::u16string_view GetPstResultText(std::uint16_t code);
/// "1d 2h 125s": the seconds are those since the full hour.
std::u16string FormatSeconds(std::uint32_t seconds);
