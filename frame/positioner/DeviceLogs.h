#pragma once

#include "frame/positioner/DeviceMemory.h"

#include <cstdint>
#include <vector>

/// A partial stroke test. Times are tenths of a second.
struct StrokeRecord
{
    std::uint32_t seconds = 0;
    double responseTime = 0;
    double deadTime = 0;
    std::uint16_t resultCode = 0;
};

/// What the device remembers of alarms, of its functions and of partial stroke tests.
class DeviceLogs
{
public:
    /// Those of a device that has worked for some time.
    DeviceLogs();

    enum Entry : std::uint16_t
    {
        AlarmRemoved = 0x0800,
        AlarmOccurred = 0x0900,
        FunctionStarted = 0x1100,
        FunctionEnded = 0x1200,
    };
    void Log(Entry entry, std::uint16_t subject, DeviceMemory& memory);

    /// A baseline is kept apart from the others. The device enters the time.
    void AddTest(StrokeRecord record, bool isBaseline, DeviceMemory& memory);

    // Each brings the record that its index parameter names into the parameters of one record, and returns whether
    // there is such a record.

    bool LoadTestRecord(DeviceMemory& memory) const;
    bool LoadEntry(DeviceMemory& memory) const;

private:
    struct LogEntry
    {
        std::uint32_t seconds;
        std::uint16_t kind;
        std::uint16_t subject;
    };

    /// The baseline, and the tests since then, the last one first.
    std::vector<StrokeRecord> m_tests;
    /// The last one last.
    std::vector<LogEntry> m_entries;
};
