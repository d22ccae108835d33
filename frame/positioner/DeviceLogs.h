#pragma once

#include "frame/positioner/DeviceMemory.h"

#include <cstdint>
#include <vector>

/// Holds the record of a partial stroke test. Times are in tenths of a second.
struct StrokeRecord
{
    std::uint32_t seconds = 0;
    double responseTime = 0;
    double deadTime = 0;
    std::uint16_t resultCode = 0;
};

/// Keeps the device's logs of alarms, functions and partial stroke tests.
class DeviceLogs
{
public:
    /// Starts with the logs of a device that has been in use for some time.
    DeviceLogs();

    enum Entry : std::uint16_t
    {
        AlarmRemoved = 0x0800,
        AlarmOccurred = 0x0900,
        FunctionStarted = 0x1100,
        FunctionEnded = 0x1200,
    };
    void Log(Entry entry, std::uint16_t subject, DeviceMemory& memory);

    /// Adds the test with the current time. The baseline has a record of its own.
    void AddTest(StrokeRecord record, bool isBaseline, DeviceMemory& memory);

    // Each of these loads the record that its index parameter selects into the parameters for a single record. They
    // return whether there is such a record.

    bool LoadTestRecord(DeviceMemory& memory) const;
    bool LoadEntry(DeviceMemory& memory) const;

private:
    struct LogEntry
    {
        std::uint32_t seconds;
        std::uint16_t kind;
        std::uint16_t subject;
    };

    /// The baseline comes first, and then the tests, with the latest one in front.
    std::vector<StrokeRecord> m_tests;
    /// The latest entry is the last one.
    std::vector<LogEntry> m_entries;
};
