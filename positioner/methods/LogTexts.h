#pragma once

#include <cstdint>
#include <string>

// The texts of entries in the device's log.

/// Returns "Event [PST Fail] occurred.", for example.
std::u16string GetAlarmLogText(std::uint16_t information, std::uint16_t event);
/// Returns "Function [PST] started.", for example.
std::u16string GetEventLogText(std::uint16_t information, std::uint16_t event);
