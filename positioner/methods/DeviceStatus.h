#pragma once

#include <cstdint>

class CHARTBuiltInLibrary;

/// This bit of the field device status is set while a master holds the loop current.
inline constexpr std::uint8_t currentFixed = 0x08;
/// This one is set while the device reports a malfunction.
inline constexpr std::uint8_t malfunction = 0x80;
/// One of these bits of the first additional status byte is set while the device runs a calibration or a test.
inline constexpr std::uint8_t anyFunctionRunning = 0x0E;

/// Returns whether the user has fixed the setpoint. The device doesn't tell, so this is known only after he has done it
/// on this device. A restart ends it.
bool IsSetpointSimulated(CHARTBuiltInLibrary& library);
