#pragma once

#include <cstdint>

/// What is wrong with the device and its valve. All is well until somebody changes it.
///
/// Bits that an earlier function has left over, a lock of another master and the like need no switch: they are set in
/// the device's memory.
struct DeviceFaults
{
    /// What stops a partial stroke test.
    enum class StopInput : std::uint16_t
    {
        None = 0,
        Analog = 0x100,
        Discrete = 0x200,
    };

    // The valve. Percent, and percent per second.

    /// How far the target must be off before the stem breaks loose, and how far off it then comes to rest.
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

    /// What the position sensor shows too much at the lower and at the upper end, until the next calibration.
    double zeroDrift = 0;
    double endDrift = 0;
    /// What the input for the loop current measures too much, in its raw counts.
    std::int32_t inputDrift = 0;
    bool hasCriticalMemoryDefect = false;
    bool hasMemoryDefect = false;
    bool hasSensorDefect = false;
    /// Whatever the device starts from now on never ends.
    bool isNeverReady = false;
    /// The device enters the test mode, and says that the test has failed.
    bool refusesTests = false;
    StopInput stopInput = StopInput::None;
    /// "Device malfunction" with every answer.
    bool hasMalfunction = false;
};
