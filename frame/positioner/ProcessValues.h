#pragma once

#include "frame/positioner/AlarmWatch.h"
#include "frame/positioner/DeviceMemory.h"

#include <chrono>
#include <optional>

// The process values as masters read and write them: in the units that they have chosen, and fixed where they want it.

void ReportProcessValues(DeviceMemory& memory, const Measurement& measurement, std::chrono::milliseconds time);

/// In percent, when a master has put one in the place of the loop current's.
std::optional<double> GetSimulatedSetpoint(const DeviceMemory& memory);

/// What a loop current stands for.
constexpr double ToPercent(double current)
{
    return (current - 4) / 16 * 100;
}
