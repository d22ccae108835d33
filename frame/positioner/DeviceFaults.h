#pragma once

#include <cstdint>

/// Holds the faults of the device and its valve. There are none by default.
///
/// Other states, such as a lock by another master, need no switch here. Set them in the device's memory.
struct DeviceFaults
{
    /// Names the input that stops a partial stroke test.
    enum class StopInput : std::uint16_t
    {
        None = 0,
        Analog = 0x100,
        Discrete = 0x200,
    };

    // The valve. Values are in percent and percent per second.

    /// A resting stem starts to move at this distance from the target. It stops again at the distance in `friction`.
    double stiction = 0.3;
    double friction = 0;
    double openingSpeed = 20;
    double closingSpeed = 25;
    double lowerStop = 0;
    double upperStop = 100;
    /// Without air, the spring closes the valve.
    bool hasAir = true;
    /// The valve hunts around its target.
    bool isUnstable = false;

    // The device

    /// The position sensor is wrong by this much at the lower and the upper end. A calibration removes the error.
    double zeroDrift = 0;
    double endDrift = 0;
    /// The input for the loop current is wrong by this much, in raw counts.
    std::int32_t inputDrift = 0;
    bool hasCriticalMemoryDefect = false;
    bool hasMemoryDefect = false;
    bool hasSensorDefect = false;
    /// Restarts, self-tests and other functions never end once they are started.
    bool isNeverReady = false;
    /// In a test, the device reports its target this many percent too high.
    double targetError = 0;
    /// The device enters the test mode but reports that the test has failed.
    bool refusesTests = false;
    StopInput stopInput = StopInput::None;
    /// Every answer reports "Device malfunction".
    bool hasMalfunction = false;
};
