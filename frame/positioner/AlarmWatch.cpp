#include "frame/positioner/AlarmWatch.h"

#include "positioner/ParameterIds.h"

#include <cmath>

namespace {

using namespace ParameterIds;

constexpr double highestCurrent = 20.5;
constexpr double lowestCurrent = 3.8;

/// Returns whether the alarm reports a failure. A failure stays until a master resets it, even when its cause has gone.
bool IsFailure(Alarm alarm)
{
    return alarm == Alarm::CriticalMemoryDefect || alarm == Alarm::MemoryDefect;
}

} // namespace

void AlarmWatch::Watch(const Measurement& measurement, std::chrono::milliseconds elapsed, const DeviceFaults& faults,
                       const DeviceMemory& memory, Alarms& alarms)
{
    const auto value = [&](std::int32_t id) { return memory.GetValue(id); };
    const bool isDeviating = std::abs(measurement.GetDeviation()) > value(vDevDiagParm06);
    m_deviationTime = isDeviating ? m_deviationTime + elapsed : std::chrono::milliseconds::zero();
    const std::chrono::duration<double> longestDeviation(value(vDevDiagParm07));

    const struct
    {
        Alarm alarm;
        bool hasCause;
    } causes[] = {
        {Alarm::CriticalMemoryDefect, faults.hasCriticalMemoryDefect},
        {Alarm::MemoryDefect, faults.hasMemoryDefect},
        {Alarm::PositionSensorDefect, faults.hasSensorDefect},
        {Alarm::AccumulatedTravelAboveLimit, value(vDevDiagParm18) > value(vDevDiagParm10)},
        {Alarm::CyclesAboveLimit, value(vDevDiagParm19) > value(vDevDiagParm11)},
        {Alarm::OperationsAboveLimit, value(vDevDiagParm1A) > value(vDevDiagParm12)},
        {Alarm::FullOpeningsAboveLimit, value(vDevDiagParm1B) > value(vDevDiagParm13)},
        {Alarm::FullClosingsAboveLimit, value(vDevDiagParm1C) > value(vDevDiagParm14)},
        {Alarm::TemperatureAboveLimit, measurement.celsius > value(vDevDiagParm02)},
        {Alarm::TemperatureBelowLimit, measurement.celsius < value(vDevDiagParm03)},
        {Alarm::TravelAboveLimit, measurement.position > value(vDevDiagParm04)},
        {Alarm::TravelBelowLimit, measurement.position < value(vDevDiagParm05)},
        {Alarm::DeviationTooLong, m_deviationTime > longestDeviation},
        {Alarm::IValueAboveLimit, measurement.GetIValue() > value(vIvMax)},
        {Alarm::IValueBelowLimit, measurement.GetIValue() < value(vIvMin)},
        {Alarm::TravelAboveCutoff, measurement.target > value(vDevValveParm03)},
        {Alarm::TravelBelowCutoff, measurement.target < value(vDevValveParm02)},
        {Alarm::ZeroPointDrift, std::abs(faults.zeroDrift) > value(vDevDiagParm08)},
        {Alarm::EndPointDrift, std::abs(faults.endDrift) > value(vDevDiagParm09)},
        {Alarm::CurrentAboveLimit, measurement.current > highestCurrent},
        {Alarm::CurrentBelowLimit, measurement.current < lowestCurrent},
    };
    for (const auto& [alarm, hasCause] : causes) {
        const auto number = static_cast<std::size_t>(alarm);
        if (hasCause)
            alarms.Raise(alarm);
        else if (m_causes[number] && !IsFailure(alarm))
            alarms.Clear(alarm);
        m_causes[number] = hasCause;
    }
}
