#pragma once

#include <cstdint>
#include <string>

// Entries of the device's log, as users read them.

/// "Event [PST Fail] occurred."
std::u16string GetAlarmLogText(std::uint16_t information, std::uint16_t event);
/// "Function [PST] started."
std::u16string GetEventLogText(std::uint16_t information, std::uint16_t event);
