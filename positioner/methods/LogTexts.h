#pragma once

#include <cstdint>
#include <string>

// These return the texts for entries in the device's logs.

/// Returns "Event [PST Fail] occurred.", for example.
std::u16string GetAlarmLogText(std::uint16_t information, std::uint16_t event);
/// Returns "Function [PST] started.", for example.
std::u16string GetEventLogText(std::uint16_t information, std::uint16_t event);
