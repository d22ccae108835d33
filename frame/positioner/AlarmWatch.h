#pragma once

#include "frame/positioner/Alarms.h"
#include "frame/positioner/DeviceFaults.h"

#include <bitset>
#include <chrono>

/// Holds the device's true measurements, without any simulation by a master. Positions are in percent.
struct Measurement
{
    double position = 0;
    double target = 0;
    double current = 0;
    double celsius = 0;

    double GetDeviation() const { return target - position; }
    double GetIValue() const { return 3.25 + GetDeviation() / 10; }
};

/// Decides when to raise and clear alarms.
class AlarmWatch
{
public:
    void Watch(const Measurement& measurement, std::chrono::milliseconds elapsed, const DeviceFaults& faults,
               const DeviceMemory& memory, Alarms& alarms);

private:
    /// The deviation has been above its limit for this long.
    std::chrono::milliseconds m_deviationTime{};
    std::bitset<48> m_causes;
};
