#pragma once

#include <cstdint>

class CHARTBuiltInLibrary;
class IVirtualMemory;

/// This bit of the field device status is set while a master holds the loop current.
inline constexpr std::uint8_t currentFixed = 0x08;
/// This one is set while the device reports a malfunction.
inline constexpr std::uint8_t malfunction = 0x80;
/// One of these bits of the first additional status byte is set while the device runs a calibration or a test.
inline constexpr std::uint8_t anyFunctionRunning = 0x0E;
/// One of these bits of the first one is set while the valve is outside the range of its position sensor.
inline constexpr std::uint8_t positionOutOfRange = 0x30;
/// One of these bits of the third one is set when the device can't measure or move its valve.
inline constexpr std::uint8_t sensorOrDriveDefect = 0x1E;
/// One of these bits of the fourth one is set when the device isn't calibrated, or its last calibration has failed.
inline constexpr std::uint8_t notCalibrated = 0x30;
/// This bit of the ninth one is set while a master holds a value fixed, such as the setpoint.
inline constexpr std::uint8_t variableSimulated = 0x01;

/// Returns whether the user has fixed the setpoint. The device doesn't tell, so this is known only after he has done it
/// on this device. A restart ends it.
bool IsSetpointSimulated(const IVirtualMemory& online);
bool IsSetpointSimulated(CHARTBuiltInLibrary& library);

/// Resets an alarm that reports a failure. Do it before the next try, whose result it would hide. The try doesn't
/// depend on it, so a refusal doesn't end the method.
void ResetFormerFailure(CHARTBuiltInLibrary& library, std::uint8_t alarm);
