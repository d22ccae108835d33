#pragma once

#include "frame/positioner/DeviceFaults.h"
#include "frame/positioner/DeviceMemory.h"

#include <chrono>

/// Runs the automatic calibration. It drives the valve to both stops and back, and then in steps.
class CalibrationRun
{
public:
    explicit CalibrationRun(std::chrono::milliseconds duration) : m_duration(duration) {}

    double GetTarget() const;
    void Follow(double position, std::chrono::milliseconds duration);

    /// Stores the measured values, unless the valve has moved too little.
    bool Finish(DeviceMemory& memory, DeviceFaults& faults) const;

private:
    const std::chrono::milliseconds m_duration;
    std::chrono::milliseconds m_time{};
    double m_lowest = 100;
    double m_highest = 0;
    /// The valve needs this time for the middle of its travel.
    std::chrono::milliseconds m_openingTime{};
    std::chrono::milliseconds m_closingTime{};
};
