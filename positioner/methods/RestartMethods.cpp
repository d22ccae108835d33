#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/WayBack.h"
#include "platform/text/Format.h"
#include "positioner/methods/DeviceStatus.h"
#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

constexpr std::int32_t readMoreStatus = 48;

/// Returns whether the device is restarting, testing itself or restoring its settings. It does nothing else meanwhile.
bool IsOccupied(const MoreStatus& status)
{
    return status.responseCode == ResponseCodes::busy.code ||
           status.responseCode == ResponseCodes::updateInProgress.code;
}

/// Describes a restart or a self-test.
struct DeviceCheck
{
    std::int32_t command;
    int maximumPolls;
    TextKey announcement;
    TextKey progress;
    TextKey stuck;
    TextKey success;
    /// Says whether the user can bring a faulty device back with it. A test of the valve that still runs is ended
    /// first; otherwise, the device would refuse the command as busy.
    bool isRemedy = false;
};
constexpr DeviceCheck restart = {42,
                                 11,
                                 TextKey{u"about_to_perform_device_reset"},
                                 TextKey{u"device_reset_in_progress"},
                                 TextKey{u"device_stuck_in_device_reset"},
                                 TextKey{u"device_reset_ok"},
                                 true};
constexpr DeviceCheck selfTest = {41,
                                  11,
                                  TextKey{u"about_to_perform_limited_selftest"},
                                  TextKey{u"performing_selftest"},
                                  TextKey{u"device_stuck_in_self_test"},
                                  TextKey{u"self_test_ok"}};
constexpr DeviceCheck longSelfTest = {41,
                                      101,
                                      TextKey{u"about_to_perform_limited_selftest"},
                                      TextKey{u"performing_selftest"},
                                      TextKey{u"fSelfTest_1"},
                                      TextKey{u"fSelfTest_2"}};

/// Returns false only when the device says that it runs no test.
bool MayBeTesting(CHARTBuiltInLibrary& library)
try {
    constexpr std::uint8_t anyTest = 0x0C;
    const MoreStatus status = library.GetMoreStatus();
    return status.responseCode != 0 || IsSimulated(status.bytes) || (status.bytes[0] & anyTest) != 0;
} catch (const CBuiltInAbortException&) {
    return true;
}

/// Ends a test that is still running on the device. Its window may have been closed while the device couldn't be
/// reached, and then nobody else ends it.
void EndTest(CHARTBuiltInLibrary& library)
try {
    constexpr std::int32_t leaveTestMode = 137;
    if (!MayBeTesting(library))
        return;
    library.ThrowIfCancelled(); // The test may be somebody else's.
    library.Send(leaveTestMode);
} catch (const CBuiltInAbortException&) {
    // Only the restart may bring back a device that hangs, so it is tried all the same.
}

/// Names the status bits that report a defect of the device itself. The others are about the valve and its limits.
struct DefectBits
{
    std::size_t statusByte;
    std::int32_t parameterId;
    std::uint8_t bits;
};
constexpr DefectBits defectBits[] = {
    {0, device_specific_status_0, 0xFF},
    {2, device_specific_status_2, sensorOrDriveDefect},
    {4, device_specific_status_4, 0x01}, // stack overflow
    {8, standardized_status_0, 0x7E},    // memory, power supply and electronics
};

bool ShowDefects(CHARTBuiltInLibrary& library, const AdditionalStatus& status)
{
    bool hasDefect = false;
    for (const auto& [statusByte, parameterId, bits] : defectBits) {
        const auto found = static_cast<std::uint8_t>(status[statusByte] & bits);
        if (found == 0)
            continue;
        library.DisplayXmtrStatus(parameterId, found);
        hasDefect = true;
    }
    return hasDefect;
}

template <const DeviceCheck& check>
void Check(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"remove_loop_from_auto"});
    library.AddAbortMethod(returnToNormal);
    library.Acknowledge(check.announcement);
    library.PutMessage(check.progress);
    library.GetMasks().ClearStatusMasks(); // A device with a malfunction still says what it has found.
    if (check.isRemedy)
        EndTest(library);
    else
        library.AbortIfStatusIsSimulated();
    const int restartCount = library.GetRestartCount();
    library.ThrowIfCancelled(); // The window may have been closed since the user has agreed.
    library.SendOrAbort(check.command);

    MoreStatus status = library.GetMoreStatus();
    for (int polls = 1; IsOccupied(status) && polls < check.maximumPolls; ++polls) {
        library.Sleep(1s); // a fast line would use up all polls before the device can be ready
        status = library.GetMoreStatus();
    }
    if (IsOccupied(status))
        library.AbortWith(check.stuck);
    if (status.responseCode != 0)
        library.AbortByResponse(readMoreStatus, status.responseCode);

    if (library.GetRestartCount() != restartCount && !check.isRemedy)
        library.AbortWith(TextKey{u"self_test_interrupted"});
    if (!check.isRemedy)
        library.AbortIfSimulated(status.bytes);
    if (ShowDefects(library, status.bytes))
        library.method_abort();
    if (!check.isRemedy && (static_cast<std::uint8_t>(library.GetDeviceValue(device_status)) & malfunction)) {
        library.DisplayXmtrStatus(device_status, malfunction);
        library.method_abort();
    }
    library.AbortWith(check.success);
}

/// Names a read command, and the last element that its index can select.
struct SettingsRead
{
    std::int32_t command;
    std::int32_t indexParameter = 0;
    std::int32_t lastElement = 0;
};
constexpr SettingsRead settings[] = {
    {128, lvDevInfoParmIdx, 3},
    {129, lvDevCalibParmIdx, 7},
    {131, lvDevCtrlParmIdx, 10},
    {133, lvDevValveParmIdx, 3},
    {135},
    {138},
    {142},
    {146},
    {148, lvDevDiagParmIdx, 9},
    {151},
    {153},
    {155},
    {157},
    {159, lvDevDiagCntIdx, 5},
    {161},
    {163},
    {165},
    {170, lvDevDiagLimitIdx, 4},
    {172},
    {174},
    {178},
    {181},
    {183},
    {185},
    {188},
};

/// Restoring needs a guard number, which must not stay in the data set.
CommandStatus SendFactoryDefault(CHARTBuiltInLibrary& library)
{
    const CWayBack wayBack([&] { library.ValueAssign(lvFactoryDefault, 0); });
    library.ValueAssign(lvFactoryDefault, library.GetEnvironment().factoryDefaultGuard);
    return library.Send(176);
}

void WaitForSettings(CHARTBuiltInLibrary& library)
{
    constexpr int maximumPolls = 21;
    library.PutMessage(TextKey{u"fFactoryDefault_5"});
    library.Sleep(10s);
    for (int polls = 0; IsOccupied(library.GetMoreStatus()); ++polls) {
        if (polls == maximumPolls)
            library.AbortWith(TextKey{u"fFactoryDefault_6"});
        library.Sleep(1s);
    }
    for (int i = 0; i < 2; ++i) {
        library.Send(readMoreStatus, 1);
        library.Sleep(2s);
    }
}

void RestoreAndRead(CHARTBuiltInLibrary& library)
{
    const CommandStatus status = SendFactoryDefault(library);
    if (status.responseCode == ResponseCodes::writeProtected.code)
        library.AbortWith(TextKey{u"fFactoryDefault_3"});
    if (status.responseCode == ResponseCodes::invalidMode.code)
        library.AbortWith(TextKey{u"fFactoryDefault_4"});
    // The device also says so when it has obeyed, its answer was lost, and the line has repeated the command.
    if (status.responseCode == ResponseCodes::busy.code)
        throw CBuiltInAbortException(AbortReason::Status, GetLanguageText(ResponseCodes::busy.description));
    library.AbortIfRefused(176, status);

    WaitForSettings(library);
    for (const auto& [command, indexParameter, lastElement] : settings) {
        if (indexParameter == 0)
            library.Send(command);
        else
            library.ReadElements(command, indexParameter, {0, lastElement});
    }
    library.Acknowledge(TextKey{u"fFactoryDefault_7"});
}

void RestoreFactorySettings(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fFactoryDefault_1"});
    library.Acknowledge(TextKey{u"fFactoryDefault_2"});
    library.GetMasks().ClearStatusMasks();
    library.GetMoreStatus();    // If this fails, the device has lost nothing.
    library.ThrowIfCancelled(); // The window may have been closed since the user has agreed.
    try {
        RestoreAndRead(library);
    } catch (const CBuiltInAbortException& error) {
        throw CBuiltInAbortException(error.GetReason(),
                                     Format(u"%s %s", error.GetText(), GetLanguageText(TextKey{u"fFactoryDefault_8"})));
    }
}

constexpr MethodDefinition rows[] = {
    Method(u"fSelfTest", Check<longSelfTest>, {.help = u""}),
    Method(u"fFactoryDefault", RestoreFactorySettings),
    Method(u"device_master_reset", Check<restart>, {.label = u"device_reset", .help = u"device_reset_help"}),
    Method(u"device_self_test", Check<selfTest>, {.label = u"selftest", .help = u"selftest_help"}),
};

} // namespace

constinit const MethodTable restartMethods = rows;
