#include "frame/positioner/DeviceLogs.h"

#include "positioner/ParameterIds.h"

#include <cstdint>
#include <iterator>

namespace {

using namespace ParameterIds;

struct TestRecord
{
    std::uint32_t seconds;
    double responseTime;
    double deadTime;
    std::uint16_t resultCode;
};

/// The baseline, and the tests since then, the last one first. Times are tenths of a second.
constexpr TestRecord testRecords[] = {
    {1'036'800, 62, 4, 0},
    {30'931'200, 66, 5, 0},
    {28'339'200, 65, 5, 0},
    {25'747'200, 64, 4, 0},
};

struct LogEntry
{
    std::uint32_t seconds;
    std::uint16_t kind;
    std::uint16_t alarmOrEvent;
};

constexpr LogEntry logEntries[] = {
    {3'610, 0x1100, 0x0100},      // Automatic calibration started
    {3'742, 0x1200, 0x0101},      // and completed
    {12'441'600, 0x0900, 12},     // Temperature exceeds its low limit
    {12'463'200, 0x0800, 12},     // and is back
    {30'931'200, 0x1100, 0x0200}, // Partial stroke test started
};

} // namespace

bool LoadTestRecord(DeviceMemory& memory)
{
    const auto index = static_cast<std::size_t>(memory.GetNumber(lvPstLogDataIdx));
    if (index >= std::size(testRecords))
        return false;
    memory.SetNumber(lvcPstTimeTicks, testRecords[index].seconds);
    memory.SetNumber(lvcPstResponseTime, testRecords[index].responseTime);
    memory.SetNumber(lvcPstDeadTime, testRecords[index].deadTime);
    memory.SetNumber(lvcPstResultCode, testRecords[index].resultCode);
    return true;
}

bool LoadLogEntry(DeviceMemory& memory)
{
    const auto index = static_cast<std::size_t>(memory.GetNumber(lvLogDataIdx));
    if (index >= std::size(logEntries))
        return false;
    memory.SetNumber(lvCapturedTime, logEntries[index].seconds);
    memory.SetNumber(lvLogInfoData, logEntries[index].kind);
    memory.SetNumber(lvLogEvtData, logEntries[index].alarmOrEvent);
    return true;
}
