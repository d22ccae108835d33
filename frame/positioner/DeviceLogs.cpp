/*
 * Keeps two bounded lists, one of stroke tests and one of events, and exposes them through
 * parameters. Adding a record stamps it with the operating time from the memory and updates the
 * matching count. To read a record, its number is first written to an index parameter, and a load
 * function then copies the record into the parameters for a single one.
 */
#include "frame/positioner/DeviceLogs.h"

#include "positioner/ParameterIds.h"

#include <cstddef>

namespace {

using namespace ParameterIds;

// This is the baseline and ten tests.
constexpr std::size_t mostTests = 11;
constexpr std::size_t mostEntries = 20;

std::uint32_t GetOperatingSeconds(const DeviceMemory& memory)
{
    return static_cast<std::uint32_t>(memory.GetNumber(vDevDiagParm1D));
}

} // namespace

// Times are operating seconds, so 30'931'200 is 358 days. There must be a baseline from the start,
// because adding a test replaces the front or inserts right behind it.
DeviceLogs::DeviceLogs()
    : m_tests{
          {1'036'800, 62, 4, 1},
          {30'931'200, 66, 5, 1},
          {28'339'200, 65, 5, 1},
          {25'747'200, 64, 4, 1},
      }
    , m_entries{
          {3'610, FunctionStarted, 0x0100}, // Automatic calibration
          {3'742, FunctionEnded, 0x0101},
          {12'441'600, AlarmOccurred, 12}, // Temperature below its limit
          {12'463'200, AlarmRemoved, 12},
          {30'931'200, FunctionStarted, 0x0200}, // Partial stroke test
      }
{
}

void DeviceLogs::Log(Entry entry, std::uint16_t subject, DeviceMemory& memory)
{
    // The oldest entry makes room, which moves the index of the others down by one.
    if (m_entries.size() == mostEntries)
        m_entries.erase(m_entries.begin());
    m_entries.push_back({GetOperatingSeconds(memory), entry, subject});
    memory.SetNumber(vErrLogCnt, static_cast<double>(m_entries.size()));
}

void DeviceLogs::AddTest(StrokeRecord record, bool isBaseline, DeviceMemory& memory)
{
    // This overwrites a time set by the caller.
    record.seconds = GetOperatingSeconds(memory);
    if (isBaseline) {
        m_tests.front() = record;
    } else {
        // The last record is the oldest test. The baseline at the front is never dropped here.
        if (m_tests.size() == mostTests)
            m_tests.pop_back();
        m_tests.insert(m_tests.begin() + 1, record);
    }
    // The baseline doesn't count, so four records give 3.
    memory.SetNumber(vDevDiagParm44, static_cast<double>(m_tests.size() - 1));
    memory.SetNumber(vDevDiagParm45, record.seconds);
}

bool DeviceLogs::LoadTestRecord(DeviceMemory& memory) const
{
    // Index 0 is the baseline and 1 the latest test.
    const auto index = static_cast<std::size_t>(memory.GetNumber(lvPstLogDataIdx));
    if (index >= m_tests.size())
        return false;
    const StrokeRecord& record = m_tests[index];
    memory.SetNumber(lvcPstTimeTicks, record.seconds);
    memory.SetNumber(lvcPstResponseTime, record.responseTime);
    memory.SetNumber(lvcPstDeadTime, record.deadTime);
    memory.SetNumber(lvcPstResultCode, record.resultCode);
    return true;
}

bool DeviceLogs::LoadEntry(DeviceMemory& memory) const
{
    const auto index = static_cast<std::size_t>(memory.GetNumber(lvLogDataIdx));
    // Without such an entry, the parameters keep the record loaded before.
    if (index >= m_entries.size())
        return false;
    const LogEntry& entry = m_entries[index];
    memory.SetNumber(lvCapturedTime, entry.seconds);
    memory.SetNumber(lvLogInfoData, entry.kind);
    memory.SetNumber(lvLogEvtData, entry.subject);
    return true;
}
