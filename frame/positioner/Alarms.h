#pragma once

#include "frame/positioner/DeviceMemory.h"

#include <bitset>
#include <cstdint>

class DeviceLogs;

/// Numbers the bits of the device-specific status. Each byte has eight, starting with the lowest bit.
enum class Alarm : std::uint8_t
{
    CriticalMemoryDefect = 6,
    MemoryDefect = 7,
    CyclesAboveLimit = 8,
    AccumulatedTravelAboveLimit = 9,
    OperationsAboveLimit = 10,
    TemperatureAboveLimit = 11,
    TemperatureBelowLimit = 12,
    TravelAboveLimit = 13,
    TravelBelowLimit = 14,
    DeviationTooLong = 15,
    PartialStrokeTestFailed = 16,
    PositionSensorDefect = 18,
    IValueAboveLimit = 21,
    IValueBelowLimit = 22,
    TravelAboveCutoff = 23,
    TravelBelowCutoff = 24,
    NotCalibrated = 28,
    CalibrationFailed = 29,
    ZeroPointDrift = 30,
    EndPointDrift = 31,
    FullClosingsAboveLimit = 34,
    FullOpeningsAboveLimit = 35,
    CurrentAboveLimit = 36,
    CurrentBelowLimit = 37,
    DiagnosisFailed = 40,
};

/// Sets and clears alarms in the device's status, and logs both.
class Alarms
{
public:
    /// `memory` holds the settings. It also holds the status, unless a master simulates another one.
    Alarms(DeviceLogs& logs, DeviceMemory& memory, DeviceMemory& status)
        : m_logs(logs), m_memory(memory), m_status(status)
    {
    }

    void Raise(Alarm alarm) { Set(alarm, true); }
    void Clear(Alarm alarm) { Set(alarm, false); }

private:
    void Set(Alarm alarm, bool isRaised);

    DeviceLogs& m_logs;
    DeviceMemory& m_memory;
    DeviceMemory& m_status;
};
