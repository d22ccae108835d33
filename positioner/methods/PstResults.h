#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// These return texts for the records of partial stroke tests.

/// Returns "1(Passed)", for example.
std::u16string_view GetPstResultText(std::uint16_t code);
/// Returns "1d 2h 125s", for example. The seconds are those since the full hour.
std::u16string FormatSeconds(std::uint32_t seconds);
