/*
 * Answers HART commands out of a device memory. Answer first lets the process catch up and
 * completes the status, then runs the command and adds the device status. ExecuteNumber checks
 * refusals and obstacles, stores the request in a copy of the memory and lets Act and RunFunction
 * do the work on that copy. Only a command that succeeds replaces m_memory with the copy, so a
 * failed one leaves it unchanged. While a master simulates the status, m_trueStatus keeps the real
 * one apart from it.
 */
#include "frame/positioner/SimulatedPositioner.h"

#include "frame/positioner/CommandData.h"
#include "frame/positioner/ProcessValues.h"
#include "frame/positioner/StartValues.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/commands/HartItems.h"

#include <algorithm>
#include <iterator>

namespace {

using namespace ParameterIds;
using namespace ResponseCodes;

constexpr std::uint8_t commandNotImplemented = 64;

/// This command has the two-byte number of another command in front of its data.
constexpr std::uint8_t expandedCommand = 31;

namespace Command {
// Numbers above 255 don't fit into the one-byte command of Answer. They arrive as data of
// expandedCommand.
enum : std::int32_t
{
    Identify = 0,
    IdentifyByTag = 11,
    WriteTagAndDate = 18,
    IdentifyByLongTag = 21,
    ResetConfigurationChanged = 38,
    FixCurrent = 40,
    TestItself = 41,
    Reset = 42,
    TrimZero = 45,
    TrimGain = 46,
    ReadStatus = 48,
    Lock = 71,
    WriteVariable = 79,
    SwitchTestMode = 137,
    ReadTestMode = 138,
    WriteTestMode = 139,
    WriteTestValue = 140,
    ReadSamples = 141,
    ReadTestRecord = 145,
    Calibrate = 160,
    ReadLogEntry = 168,
    RestoreFactoryDefault = 176,
    WriteProtect = 177,
    ResetCounter = 180,
    ReadStrokeSettings = 187,
    ResetAlarm = 190,
    ReadStatusMap = 523,
    WriteStatusMap = 524,
    ResetStatusMap = 525,
    SimulateStatus = 526,
    SimulateStatusBit = 527,
};
} // namespace Command

// GetDeviceStatus adds most of these bits to the stored status byte. ColdStart is added in Answer,
// because it depends on the master that asks.
enum DeviceStatus : std::uint8_t
{
    CurrentFixed = 0x08,
    MoreStatus = 0x10,
    ColdStart = 0x20,
    ConfigurationChanged = 0x40,
    Malfunction = 0x80,
};

// Locked without LockedByPrimaryMaster means that the secondary master holds the lock.
// PermanentLock lets the lock outlast a restart.
enum LockStatus : std::uint8_t
{
    Locked = 0x01,
    PermanentLock = 0x02,
    LockedByPrimaryMaster = 0x04,
    LockedForAll = 0x08,
};

/// These are the lock statuses for each lock code, without the master.
constexpr std::uint8_t lockStatuses[] = {
    0,
    Locked,
    Locked | PermanentLock,
    Locked | LockedForAll,
};

/// This bit is in `standardized_status_0`, and the next one in `standardized_status_1`.
constexpr std::uint8_t variableSimulationActive = 0x01;
constexpr std::uint8_t statusSimulationActive = 0x01;

/// Says how the status map rates a status bit. The device reports the gravest category as its health, in a bit of
/// `extended_fld_device_status`.
struct HealthCategory
{
    std::uint8_t code;
    std::uint8_t bit;
};

// The order is the ranking: CompleteStatus takes the first category that applies. The codes don't
// follow it, as 6 stands before 5.
constexpr HealthCategory healthCategories[] = {
    {.code = 4, .bit = 0x08}, // failure
    {.code = 6, .bit = 0x20}, // function check
    {.code = 5, .bit = 0x10}, // out of specification
    {.code = 1, .bit = 0x01}, // maintenance required
};

/// `extended_fld_device_status` follows from the rest of the status. This holds what a master adds to it.
constexpr std::int32_t simulatedExtendedStatus = lvChkSimDevStatus + 7;

/// Alarms and simulated bits are numbered in the order of these status bytes.
constexpr std::int32_t statusBytes[] = {
    device_status,
    device_specific_status_0,
    device_specific_status_0 + 1,
    device_specific_status_0 + 2,
    device_specific_status_0 + 3,
    device_specific_status_0 + 4,
    device_specific_status_5,
    simulatedExtendedStatus,
    operatingMode,
    standardized_status_0,
    standardized_status_1,
};

/// Some commands have a response code of their own for a wrong value. It applies from this item on.
struct SpecialFault
{
    std::int32_t command;
    std::size_t firstItem;
    std::uint8_t responseCode;
};

// The last matching entry wins in GetFaultCode, so the entries of one command must ascend by item.
// A fault in item 2 of WriteVariable matches items 0, 1 and 2 and ends as invalidUnits.
constexpr SpecialFault specialFaults[] = {
    {Command::WriteTagAndDate, 2, invalidDate.code},
    {Command::ReadStatus, 0, statusDiffers.code},
    {Command::Lock, 0, invalidLockCode.code},
    {Command::WriteVariable, 0, invalidDeviceVariable.code},
    {Command::WriteVariable, 1, invalidWriteCode.code},
    {Command::WriteVariable, 2, invalidUnits.code},
    {Command::WriteVariable, 3, invalidSelection.code},
    {Command::ReadStatusMap, 0, setToNearestValue.code},
    {Command::WriteStatusMap, 2, invalidStatusMap.code},
};

/// Describes a command that stores nothing. The device only compares the data with its own.
struct Comparison
{
    std::int32_t command;
    std::uint8_t responseCode;
};

// ExecuteNumber stores the request in its copy of the memory. If the copy then differs from the
// original, the master's data were different, and the command fails with this code.
constexpr Comparison comparisons[] = {
    // A real device with another tag doesn't answer at all.
    {Command::IdentifyByTag, invalidSelection.code},
    {Command::IdentifyByLongTag, invalidSelection.code},
    {Command::ResetConfigurationChanged, changeCounterDiffers.code},
    {Command::ReadStatus, statusDiffers.code},
};

// Returns null for a number that is in none of the tables.
const CommandDefinition* FindCommand(std::int32_t number)
{
    for (const CommandTable* table : deviceCommands) {
        for (const CommandDefinition& definition : *table) {
            if (definition.command.number == number)
                return &definition;
        }
    }
    return nullptr;
}

/// Returns the transaction that the data belong to. In the second one, there are data where the first has none, or they
/// start with another constant.
const CTransaction& SelectTransaction(const CCommand& command, std::span<const std::uint8_t> data)
{
    const auto& [first, second] = command.transactions;
    if (data.empty() || second.request.empty())
        return first;
    const auto constant = second.request.front().constant;
    // Without a leading constant, any data select the second transaction. With one, the first data
    // byte has to match it.
    return !constant || *constant == data.front() ? second : first;
}

std::uint8_t GetFaultCode(std::int32_t number, const RequestFault& fault)
{
    // A request that is too short keeps its code whatever item it ends at, because the special
    // codes are for wrong values.
    if (fault.responseCode == tooFewBytes.code)
        return fault.responseCode;
    std::uint8_t code = fault.responseCode;
    for (const SpecialFault& special : specialFaults) {
        if (special.command == number && special.firstItem <= fault.item)
            code = special.responseCode;
    }
    return code;
}

/// Returns whether the command is forbidden while another master has locked the device.
bool ChangesDevice(const CommandDefinition& definition)
{
    const CCommand& command = definition.command;
    // Lock is exempt because ChangeLock decides for itself who may change the lock. Commands that
    // don't list accessRestricted among their response codes pass as well.
    return definition.uses.front() != CommandUse::Read && command.number != Command::Lock &&
           command.FindResponseCode(accessRestricted.code);
}

// Decides whether a success sets the changed flag and raises the change counter. Write commands do
// so unless listed as temporary. Commands with another first use do so only if they are in the
// second list.
bool ChangesConfiguration(const CommandDefinition& definition)
{
    constexpr std::int32_t temporary[] = {Command::WriteVariable, Command::WriteTestMode, Command::WriteTestValue};
    constexpr std::int32_t others[] = {Command::TrimZero, Command::TrimGain, Command::RestoreFactoryDefault,
                                       Command::ResetStatusMap};
    const std::int32_t number = definition.command.number;
    const bool isWrite = definition.uses.front() == CommandUse::Write;
    return isWrite ? !std::ranges::count(temporary, number) : std::ranges::count(others, number) > 0;
}

/// Returns whether the command starts a function. The device runs only one at a time.
bool BeginsFunction(std::int32_t number, std::span<const std::uint8_t> data)
{
    constexpr std::int32_t functions[] = {Command::TestItself, Command::Reset, Command::Calibrate,
                                          Command::RestoreFactoryDefault};
    // SwitchTestMode with a 0 leaves the test mode, so it must not count as a start, or it would
    // be refused while the test runs. The data must not be empty for this command.
    return std::ranges::count(functions, number) > 0 || (number == Command::SwitchTestMode && data.front() != 0);
}

void CountUp(DeviceMemory& memory, std::int32_t id)
{
    memory.SetNumber(id, memory.GetNumber(id) + 1);
}

void CopyValues(const DeviceMemory& source, DeviceMemory& target, std::span<const std::int32_t> ids)
{
    for (const std::int32_t id : ids)
        target.SetBytes(id, source.GetBytes(id));
}

void CopyStatusMap(const DeviceMemory& source, DeviceMemory& target)
{
    // This is 8 bits for each of the 11 entries of `statusBytes`, so the two must change together.
    constexpr std::int32_t entries = 88;
    for (std::int32_t id = statusmap_variable_000; id < statusmap_variable_000 + entries; ++id)
        target.SetBytes(id, source.GetBytes(id));
}

// Builds the data that ReadStatus would answer with. GetDeviceStatus compares them with the
// acknowledged ones. ReadStatus must be in the command tables.
std::vector<std::uint8_t> ReadAdditionalStatus(const DeviceMemory& memory)
{
    return CreateAnswer(memory, FindCommand(Command::ReadStatus)->command.transactions[0].response);
}

/// Returns whether the status map has put any of the set bits in the category.
bool IsReported(const DeviceMemory& statusMap, std::size_t statusByte, std::uint8_t bits, std::uint8_t category)
{
    // The map has one entry for each bit, in the order of `statusBytes`. Bit 3 of status byte 2
    // has entry 8 * 2 + 3 = 19.
    const std::int32_t firstEntry = statusmap_variable_000 + 8 * static_cast<std::int32_t>(statusByte);
    for (std::int32_t bit = 0; bit < 8; ++bit) {
        if ((bits >> bit & 1) != 0 && statusMap.GetNumber(firstEntry + bit) == category)
            return true;
    }
    return false;
}

std::uint8_t ResetCounter(DeviceMemory& memory)
{
    constexpr std::int32_t travelHistogram = 240;
    constexpr std::int32_t temperatureHistogram = 241;
    const auto reset = [&](std::int32_t first, std::int32_t count) {
        for (std::int32_t id = first; id < first + count; ++id)
            memory.SetNumber(id, 0);
        return success.code;
    };

    // The two histogram selectors clear a whole row of consecutive parameters. Any other selector
    // is an index into the single counters, and one that finds no counter is refused.
    const auto selector = static_cast<std::int32_t>(memory.GetNumber(vDevDiagParm51));
    if (selector == travelHistogram)
        return reset(vDevDiagParm20, 10);
    if (selector == temperatureHistogram)
        return reset(vDevDiagParm2A, 13);
    const auto counter = memory.FindParameter({avDevDiagCnt, 0, {selector}});
    return counter ? reset(*counter, 1) : invalidSelection.code;
}

std::uint8_t WriteStatusBit(DeviceMemory& memory, std::int32_t numberParameter, bool isSet)
{
    // The number counts bits across `statusBytes`. For example, 27 is bit 27 % 8 = 3 of byte 27 /
    // 8 = 3, which is `device_specific_status_0 + 2` with the mask 0x08. Numbers from 88 on are
    // refused.
    const auto number = static_cast<std::size_t>(memory.GetNumber(numberParameter));
    if (number / 8 >= std::size(statusBytes))
        return invalidSelection.code;
    memory.SetBits(statusBytes[number / 8], static_cast<std::uint8_t>(1U << number % 8), isSet);
    return success.code;
}

} // namespace

// The status at the start counts as acknowledged, so MoreStatus appears only once something
// differs from it. The class must declare m_memory before m_acknowledgedStatus, which is read from
// it.
SimulatedPositioner::SimulatedPositioner()
    : m_memory(GetStartValues()), m_acknowledgedStatus(ReadAdditionalStatus(m_memory))
{
}

void SimulatedPositioner::Refuse(std::uint8_t responseCode, std::size_t count)
{
    m_refusal = {count, responseCode};
}

// A new refusal for the same command replaces the earlier one, including what is left of its
// count.
void SimulatedPositioner::RefuseCommand(std::int32_t command, std::uint8_t responseCode, std::size_t count)
{
    m_commandRefusals[command] = {count, responseCode};
}

void SimulatedPositioner::LosePower()
{
    // This has to come first: it ends the status simulation, so m_memory holds the true status
    // again when the process ends its activity there.
    Restart(m_memory);
    m_process.LosePower(m_memory);
}

std::uint8_t SimulatedPositioner::TakeRefusal(std::int32_t command)
{
    const auto refusal = m_commandRefusals.find(command);
    const std::ptrdiff_t code = refusal == m_commandRefusals.end() ? 0 : refusal->second.Take();
    // The refusal for this command goes first. The general one is taken only if that gives 0, so
    // its count isn't used up meanwhile. A result of 0 lets the command go ahead.
    return static_cast<std::uint8_t>(code != 0 ? code : m_refusal.Take());
}

void SimulatedPositioner::ChangeLength(std::ptrdiff_t difference, std::size_t count)
{
    m_lengthChange = {count, difference};
}

bool SimulatedPositioner::IsInService() const
{
    // Only a lock by the primary master takes the device out of service, because a lock by the
    // secondary one doesn't set this bit.
    return m_process.GetActivity() == DeviceProcess::Activity::None && !m_isCurrentFixed &&
           !GetSimulatedSetpoint(m_memory) && !m_memory.HasBits(lock_device_status_code, LockedByPrimaryMaster);
}

HartReply SimulatedPositioner::Answer(Master master, std::uint8_t command, std::span<const std::uint8_t> data)
{
    // IsLockedBySender needs this for the checks of the lock further down.
    m_sender = master;
    // The process runs before the command, so that the command sees current values. CompleteStatus
    // must follow it, because it rates the status bits that the process may have just changed.
    m_process.Update(m_memory, GetTrueStatus(m_memory), m_isCurrentFixed);
    CompleteStatus();
    CountUp(m_memory, STX_count);
    CountUp(m_memory, ACK_count);

    // Each master sees ColdStart once after a restart. This is settled before the command runs,
    // because Reset fills the set again. The answer to Reset therefore doesn't show the new cold
    // start, but the next one does.
    const bool isFirstAnswer = m_coldMasters.erase(master) > 0;
    HartReply reply = command == expandedCommand ? ExecuteExpanded(data) : ExecuteNumber(command, data);
    // The status is read after the command, so that it already shows the effects, such as a
    // current that has just been fixed.
    reply.deviceStatus = GetDeviceStatus(m_memory);
    if (isFirstAnswer)
        reply.deviceStatus |= ColdStart;
    // The length change is for tests of malformed answers: -5 on 3 bytes leaves an empty answer,
    // and +2 appends two zeros.
    const auto length = static_cast<std::ptrdiff_t>(reply.data.size()) + m_lengthChange.Take();
    reply.data.resize(static_cast<std::size_t>(std::max<std::ptrdiff_t>(length, 0)));
    return reply;
}

HartReply SimulatedPositioner::ExecuteExpanded(std::span<const std::uint8_t> data)
{
    if (data.size() < 2)
        return {.responseCode = tooFewBytes.code};
    // The high byte comes first: 0x02 and 0x0B make 523.
    const std::int32_t number = data[0] << 8 | data[1];
    // Commands up to 255 must be sent directly and are refused in this form.
    HartReply reply = number > 0xFF ? ExecuteNumber(number, data.subspan(2)) : HartReply{commandNotImplemented};
    // The answer repeats the command number in front of its data, even if the command has failed.
    reply.data.insert(reply.data.begin(), data.begin(), data.begin() + 2);
    return reply;
}

HartReply SimulatedPositioner::ExecuteNumber(std::int32_t number, std::span<const std::uint8_t> data)
{
    // This comes before the lookup, so even a command that the device doesn't know can be refused
    // with a chosen code.
    if (const auto code = TakeRefusal(number))
        return {.responseCode = code};
    const CommandDefinition* definition = FindCommand(number);
    if (!definition)
        return {.responseCode = commandNotImplemented};
    if (const auto code = FindObstacle(*definition))
        return {.responseCode = code};

    // All work goes into this copy. Each early return below drops it, and with it whatever the
    // request has already stored.
    DeviceMemory memory = m_memory;
    const CTransaction& transaction = SelectTransaction(definition->command, data);
    if (const auto fault = StoreRequest(memory, transaction.request, data))
        return {.responseCode = GetFaultCode(number, *fault)};
    const auto comparison = std::ranges::find(comparisons, number, &Comparison::command);
    if (comparison != std::end(comparisons) && memory != m_memory)
        return {.responseCode = comparison->responseCode};
    if (const auto code = Act(number, data, memory))
        return {.responseCode = code};

    // This comes after Act, because RestoreFactoryDefault replaces the whole copy. The count goes
    // into the copy too, since the next step overwrites m_memory.
    if (ChangesConfiguration(*definition)) {
        m_isConfigurationChanged = true;
        CountUp(memory, config_change_counter);
    }
    m_memory = memory;
    // The answer is built from the new memory, so it includes what Act has stored there for this
    // purpose, such as samples or log entries.
    return {.data = CreateAnswer(m_memory, transaction.response)};
}

// Returns the response code of the first thing that forbids the command, or success. The order
// decides which code the master gets if several apply: activity, lock, write protection, then
// current mode.
std::uint8_t SimulatedPositioner::FindObstacle(const CommandDefinition& definition) const
{
    const std::int32_t number = definition.command.number;
    // Identify still works while the device is occupied. ReadStatus gets a code of its own, so a
    // master can tell a running job from a refusal.
    if (m_process.IsOccupied() && number != Command::Identify)
        return number == Command::ReadStatus ? updateInProgress.code : busy.code;
    const bool isCalibrating = m_process.GetActivity() == DeviceProcess::Activity::Calibrating;
    // A calibration blocks less than an occupation: reading goes on, and so do commands that don't
    // list busy among their response codes.
    if (isCalibrating && definition.uses.front() != CommandUse::Read && definition.command.FindResponseCode(busy.code))
        return busy.code;

    // The owner of the lock can normally go on working, but LockedForAll shuts it out as well.
    const bool isLocked = m_memory.HasBits(lock_device_status_code, Locked) &&
                          (!IsLockedBySender() || m_memory.HasBits(lock_device_status_code, LockedForAll));
    if (isLocked && ChangesDevice(definition))
        return accessRestricted.code;

    // Otherwise nobody could remove the write protection.
    const bool isProtected = m_memory.GetNumber(write_protect) != 0 && number != Command::WriteProtect;
    if (isProtected && definition.command.FindResponseCode(writeProtected.code))
        return writeProtected.code;

    const bool isTrim = number == Command::TrimZero || number == Command::TrimGain;
    // A `loop_current_mode` of 0 rules out the commands that work on the current. The trims also
    // need a current that FixCurrent has fixed before.
    if ((isTrim || number == Command::FixCurrent) && m_memory.GetNumber(loop_current_mode) == 0)
        return inMultidropMode.code;
    return isTrim && !m_isCurrentFixed ? wrongCurrentMode.code : success.code;
}

bool SimulatedPositioner::IsLockedBySender() const
{
    const bool isPrimary = m_sender == Master::Primary;
    // The owner bit must agree with the sender: it is set for the primary master and clear for the
    // secondary one. An unlocked device gives false for both.
    return m_memory.HasBits(lock_device_status_code, Locked) &&
           m_memory.HasBits(lock_device_status_code, LockedByPrimaryMaster) == isPrimary;
}

/// Only the master that has locked the device can change the lock.
std::uint8_t SimulatedPositioner::ChangeLock(DeviceMemory& memory) const
{
    if (memory.HasBits(lock_device_status_code, Locked) && !IsLockedBySender())
        return cannotLock.code;
    const auto code = static_cast<std::size_t>(memory.GetNumber(lock_device_code));
    // The code is an index into `lockStatuses`, so it must be 0 to 3. Code 2 from the primary
    // master gives 0x01 | 0x02 | 0x04 = 0x07. Code 0 removes the lock together with its owner.
    const std::uint8_t owner = code != 0 && m_sender == Master::Primary ? LockedByPrimaryMaster : 0;
    memory.SetNumber(lock_device_status_code, lockStatuses[code] | owner);
    return success.code;
}

// Does what goes beyond storing the request. It gets the copy of the memory, but its changes to
// the members last at once, so a case must settle whether it fails before it touches them.
std::uint8_t SimulatedPositioner::Act(std::int32_t number, std::span<const std::uint8_t> data, DeviceMemory& memory)
{
    switch (number) {
    case Command::ResetConfigurationChanged:
        m_isConfigurationChanged = false;
        return success.code;
    case Command::FixCurrent:
        // A current of 0 releases the fixed current.
        m_isCurrentFixed = memory.GetNumber(loopCurrent) != 0;
        return success.code;
    case Command::ReadStatus:
        // Data that get here have matched the device's status, so the master has seen it.
        // Acknowledging it clears MoreStatus until the status changes again.
        if (!data.empty())
            m_acknowledgedStatus = ReadAdditionalStatus(memory);
        return success.code;
    case Command::Lock:
        return ChangeLock(memory);
    case Command::TrimZero:
        TrimInput(memory, vDevCalibParm02);
        return success.code;
    case Command::TrimGain:
        TrimInput(memory, vDevCalibParm03);
        return success.code;
    case Command::ReadTestRecord:
        return m_process.GetLogs().LoadTestRecord(memory) ? success.code : invalidSelection.code;
    case Command::ReadStrokeSettings:
        // This relies on both groups of parameters having consecutive IDs in the same order.
        for (std::int32_t i = 0; i <= vDevDiagParm50 - vDevDiagParm4B; ++i)
            memory.SetValue(vDevDiagParm4B + i, memory.GetValue(vDevDiagParm3E + i));
        return success.code;
    case Command::ReadLogEntry:
        return m_process.GetLogs().LoadEntry(memory) ? success.code : invalidSelection.code;
    case Command::ResetCounter:
        return ResetCounter(memory);
    case Command::ResetAlarm:
        return ClearAlarm(memory);
    case Command::ResetStatusMap:
        CopyStatusMap(GetStartValues(), memory);
        return success.code;
    case Command::SimulateStatus:
        // An earlier simulation must end first. Otherwise its simulated bits would be saved as the
        // true status.
        EndStatusSimulation(memory);
        if (memory.GetNumber(status_simulate_mode) != 0)
            m_trueStatus = memory;
        return success.code;
    case Command::SimulateStatusBit:
        // Bits can be set only while a simulation runs, because otherwise there would be no true
        // status to return to.
        return m_trueStatus ? WriteStatusBit(memory, simulate_bit_index, memory.GetNumber(simulate_bit_value) != 0)
                            : accessRestricted.code;
    default:
        return RunFunction(number, data, memory);
    }
}

std::uint8_t SimulatedPositioner::RunFunction(std::int32_t number, std::span<const std::uint8_t> data,
                                              DeviceMemory& memory)
{
    using enum DeviceProcess::Activity;
    // Even a start of the activity that is already running is refused.
    if (BeginsFunction(number, data) && m_process.GetActivity() != None)
        return busy.code;

    // This is null outside the test mode. The write commands below then succeed without any
    // effect.
    TestMode* const test = m_process.GetTestMode();
    switch (number) {
    case Command::TestItself:
        m_process.BeginOccupation(SelfTesting);
        return success.code;
    case Command::Reset:
        Restart(memory);
        m_process.BeginOccupation(Restarting);
        return success.code;
    case Command::RestoreFactoryDefault:
        return RestoreFactoryDefault(memory);
    case Command::Calibrate:
        m_process.BeginCalibration(memory, GetTrueStatus(memory));
        return success.code;
    case Command::SwitchTestMode:
        memory.SetNumber(DummyByte, data.front());
        if (data.front() != 0)
            m_process.EnterTestMode(memory, GetTrueStatus(memory));
        else
            m_process.LeaveTestMode(memory, GetTrueStatus(memory));
        return success.code;
    case Command::ReadTestMode:
        memory.SetNumber(lvTestModeStatus, static_cast<double>(test ? test->GetState() : TestMode::State::None));
        return success.code;
    case Command::WriteTestMode:
        if (test)
            test->ReadSettings(memory);
        return success.code;
    case Command::WriteTestValue:
        if (test)
            test->SetPoint(memory.GetNumber(lvCtrlValue) / 10, m_process.GetPosition());
        return success.code;
    case Command::ReadSamples:
        StoreSamples(memory);
        return success.code;
    default:
        return success.code;
    }
}

std::uint8_t SimulatedPositioner::ClearAlarm(DeviceMemory& memory)
{
    // Bit numbers start at the field device status, and alarms at the byte after it. The first bits there show the
    // current activity, which isn't logged.
    constexpr int firstAlarm = 12;
    constexpr int lastAlarm = 55;
    const int number = static_cast<int>(memory.GetNumber(lvDiagResetAlarmBit));
    // Bits 12 to 55 belong to logged alarms. For the others, only the status bit is cleared.
    if (number < firstAlarm || number > lastAlarm)
        return WriteStatusBit(memory, lvDiagResetAlarmBit, false);
    // Alarms start one byte later than the bits, so bit 12 is alarm 4 and bit 55 is alarm 47.
    Alarms(m_process.GetLogs(), memory, GetTrueStatus(memory)).Clear(static_cast<Alarm>(number - 8));
    return success.code;
}

void SimulatedPositioner::StoreSamples(DeviceMemory& memory)
{
    constexpr std::int32_t mostSamples = 10;
    std::int32_t count = 0;
    // An answer has room for 10 samples. Outside the test mode the loop doesn't run, and the count
    // is 0.
    for (TestMode* const test = m_process.GetTestMode(); test && count < mostSamples; ++count) {
        const auto sample = test->TakeSample();
        if (!sample)
            break;
        memory.SetNumber(lvReadTrendData0_0 + count, sample->target);
        memory.SetNumber(lvReadTrendData1_0 + count, sample->position);
    }
    // Places behind the count keep their old values, so only this number tells which samples are
    // new.
    memory.SetNumber(lvCollectionCnt, count);
    memory.SetNumber(lvTestSyncTicks, memory.GetNumber(lvTestSyncTicks) + count);
}

void SimulatedPositioner::TrimInput(DeviceMemory& memory, std::int32_t calibrationValue)
{
    // The master sends the current that it has measured, but this device uses the true one.
    const double current = m_memory.GetNumber(loopCurrent);
    // The request has overwritten the current in the copy, but m_memory still holds the one from
    // before.
    memory.SetNumber(loopCurrent, current);
    constexpr double countsPerMilliampere = 169.375;
    // Without drift, 4 mA gives 680 counts and 20 mA gives 680 + 169.375 * 16 = 3390.
    memory.SetNumber(calibrationValue, 680 + countsPerMilliampere * (current - 4) + m_process.faults.inputDrift);
}

std::uint8_t SimulatedPositioner::RestoreFactoryDefault(DeviceMemory& memory)
{
    // The guard is checked before anything changes, because the steps below also reset members
    // that the copy of the memory doesn't cover.
    if (memory.GetNumber(lvFactoryDefault) != factoryDefaultGuard)
        return invalidMode.code;

    // Keeping the lock status prevents a restore from lifting a lock, and the change counter goes
    // on from its old value.
    constexpr std::int32_t kept[] = {device_id,        vDevInfoParm00,        vDevInfoParm01,
                                     lvFactoryDefault, config_change_counter, lock_device_status_code};
    DeviceMemory restored = GetStartValues();
    CopyValues(memory, restored, kept);
    memory = restored;
    // EndStatusSimulation would be wrong here, because it would copy the old status over the
    // restored values.
    m_trueStatus.reset();
    m_process.GetLogs() = DeviceLogs();
    m_process.BeginOccupation(DeviceProcess::Activity::Restoring);
    return success.code;
}

void SimulatedPositioner::EndStatusSimulation(DeviceMemory& memory)
{
    // Only the status bytes go back. Other parameters that masters have written during the
    // simulation stay.
    if (m_trueStatus)
        CopyValues(*m_trueStatus, memory, statusBytes);
    m_trueStatus.reset();
}

// Does what a loss of power and the Reset command have in common. It works on the memory it is
// given, which is the copy in the case of Reset.
void SimulatedPositioner::Restart(DeviceMemory& memory)
{
    m_coldMasters = {Master::Primary, Master::Secondary};
    m_isCurrentFixed = false;
    EndStatusSimulation(memory);
    // A permanent lock stays together with its owner bit, so the same master can still remove it.
    if (!memory.HasBits(lock_device_status_code, PermanentLock))
        memory.SetNumber(lock_device_status_code, 0);

    const auto variables = static_cast<std::int32_t>(memory.GetNumber(max_num_device_variables));
    // This ends the simulation of the device variables, so that ReportProcessValues writes to them
    // again. Each code below the maximum must have a Simulation member.
    for (std::int32_t code = 0; code < variables; ++code)
        memory.SetNumber(memory.FindParameter({deviceVariables, 0, {code, Step(Member::Simulation)}}).value(), 0);
}

void SimulatedPositioner::CompleteStatus()
{
    // This bit goes into the status that masters see. The next one goes into the true status, so a
    // simulated status can hide it.
    m_memory.SetBits(standardized_status_1, statusSimulationActive, m_trueStatus.has_value());
    GetTrueStatus(m_memory).SetBits(standardized_status_0, variableSimulationActive, IsAnyValueSimulated(m_memory));

    const auto isReported = [&](const HealthCategory& category) {
        for (std::size_t i = 0; i < std::size(statusBytes); ++i) {
            const std::int32_t id = statusBytes[i];
            // The stored byte lacks the bits that follow from members, such as CurrentFixed, so
            // this one status byte has to be put together first.
            const std::uint8_t bits = id == device_status ? GetDeviceStatus(m_memory) : m_memory.GetBytes(id).front();
            // The simulated extended status is skipped because it is added to the result below and
            // isn't a source of the health.
            if (id != simulatedExtendedStatus && IsReported(m_memory, i, bits, category.code))
                return true;
        }
        return false;
    };
    const auto gravest = std::ranges::find_if(healthCategories, isReported);
    const int health = gravest == std::end(healthCategories) ? 0 : gravest->bit;
    // For example, a function check with a simulated 0x01 gives 0x20 | 0x01 = 0x21.
    m_memory.SetNumber(extended_fld_device_status, health | m_memory.GetBytes(simulatedExtendedStatus).front());
}

std::uint8_t SimulatedPositioner::GetDeviceStatus(const DeviceMemory& memory) const
{
    std::uint8_t status = memory.GetBytes(device_status).front();
    if (m_process.faults.hasMalfunction)
        status |= Malfunction;
    if (m_isCurrentFixed)
        status |= CurrentFixed;
    if (m_isConfigurationChanged)
        status |= ConfigurationChanged;
    // Any difference counts, so MoreStatus also appears when a bit has gone away since the last
    // acknowledgement.
    if (ReadAdditionalStatus(memory) != m_acknowledgedStatus)
        status |= MoreStatus;
    return status;
}
