#pragma once

#include "frame/positioner/AlarmWatch.h"
#include "frame/positioner/DeviceMemory.h"

#include <chrono>
#include <optional>

// These handle the process values as masters read and write them. Masters choose the units and can fix values.

void ReportProcessValues(DeviceMemory& memory, const Measurement& measurement, std::chrono::milliseconds time);

/// Returns the setpoint in percent if a master has set one in place of the loop current.
std::optional<double> GetSimulatedSetpoint(const DeviceMemory& memory);

/// Returns whether a master has fixed any of the values.
bool IsAnyValueSimulated(const DeviceMemory& memory);

/// Converts a loop current in mA to a setpoint in percent.
constexpr double ToPercent(double current)
{
    return (current - 4) / 16 * 100;
}
