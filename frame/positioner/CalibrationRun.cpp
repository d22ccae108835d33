/*
 * Leads the valve through a fixed list of targets and times how long it needs for the middle of
 * its travel. In a step, the caller first asks for the target and then reports the position, which
 * also moves the run's clock on. At the end, the measured times and the sensor's drift become new
 * settings in the device's memory.
 */
#include "frame/positioner/CalibrationRun.h"

#include "positioner/ParameterIds.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

using namespace ParameterIds;

constexpr double shortestTravel = 80;

/// Each target lasts equally long. Targets beyond the travel press the valve against its stop.
constexpr double targets[] = {-5, 105, -5, 25, 50, 75, 50};
constexpr std::ptrdiff_t opening = 1;
constexpr std::ptrdiff_t closing = 2;

constexpr bool IsInTheMiddle(double position)
{
    return position > 30 && position < 70;
}

std::ptrdiff_t GetPhase(std::chrono::milliseconds time, std::chrono::milliseconds duration)
{
    // With seven targets in 130 s, each lasts about 18.6 s, so 20 s gives phase 1. At the full
    // duration the quotient is 7, beyond the last index, so it is capped at 6.
    return std::min(std::ssize(targets) * time / duration, std::ssize(targets) - 1);
}

/// Adapts an integral time to the change in the valve's speed.
void Tune(DeviceMemory& memory, std::int32_t measurement, std::chrono::milliseconds time, std::int32_t controlParameter)
{
    // The former time must be read before the new one replaces it. If the valve now needs 3 s
    // instead of 2 s, the integral time grows by half. Without a former time, only the measurement
    // is stored.
    const double former = memory.GetValue(measurement);
    memory.SetValue(measurement, std::chrono::duration<double>(time).count());
    if (former > 0)
        memory.SetValue(controlParameter, memory.GetValue(controlParameter) * memory.GetValue(measurement) / former);
}

} // namespace

double CalibrationRun::GetTarget() const
{
    return targets[GetPhase(m_time, m_duration)];
}

void CalibrationRun::Follow(double position, std::chrono::milliseconds duration)
{
    m_lowest = std::min(m_lowest, position);
    m_highest = std::max(m_highest, position);
    const std::ptrdiff_t phase = GetPhase(m_time, m_duration);
    if (IsInTheMiddle(position) && phase == opening)
        m_openingTime += duration;
    if (IsInTheMiddle(position) && phase == closing)
        m_closingTime += duration;
    m_time += duration;
}

bool CalibrationRun::Finish(DeviceMemory& memory, DeviceFaults& faults) const
{
    // Leaving here keeps the memory and the faults as they were.
    if (m_highest - m_lowest < shortestTravel)
        return false;

    // Both ends are read first, because both corrections need the old span. With ends at 1000 and
    // 3000, a zero drift of 2 percent moves the lower end to 1040.
    const double lower = memory.GetNumber(vDevCalibParm00);
    const double upper = memory.GetNumber(vDevCalibParm01);
    memory.SetNumber(vDevCalibParm00, lower + (upper - lower) * faults.zeroDrift / 100);
    memory.SetNumber(vDevCalibParm01, upper + (upper - lower) * faults.endDrift / 100);
    faults.zeroDrift = 0;
    faults.endDrift = 0;

    Tune(memory, vDevInfoParm02, m_openingTime, vDevCtrlParm03);
    Tune(memory, vDevInfoParm03, m_closingTime, vDevCtrlParm04);
    return true;
}
