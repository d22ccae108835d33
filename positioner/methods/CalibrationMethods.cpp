#include "device_model/NumericParameter.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/TemporaryStates.h"
#include "positioner/methods/DeviceLock.h"
#include "positioner/methods/DeviceStatus.h"
#include "positioner/methods/MethodRows.h"

#include <algorithm>
#include <variant>

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

// Automatic calibration

constexpr std::uint8_t calibrationRunning = 0x02;

/// Names a status bit that the device sets after a failed calibration.
struct Failure
{
    std::size_t statusByte;
    std::uint8_t bit;
};
constexpr Failure failures[] = {{0, 0x10}, {0, 0x20}, {2, 0x04}, {3, 0x10}, {3, 0x20}};

constexpr std::u16string_view progressText = u"Calibration in progress \nplease wait";
constexpr std::u16string_view failedText = u"Failed to complete Calibration";

/// Ends the method when somebody has begun to simulate the status, as nobody can learn from it what the device does.
AdditionalStatus GetTrueStatus(CHARTBuiltInLibrary& library)
{
    const AdditionalStatus status = library.GetAdditionalStatus();
    library.AbortIfSimulated(status);
    return status;
}

/// Asks the device three times, a second apart.
void AbortIfBusy(CHARTBuiltInLibrary& library)
{
    const auto check = [&](const AdditionalStatus& status) {
        if (status[0] & anyFunctionRunning)
            library.AbortWith(u"The device is busy.");
    };
    {
        // A simulated malfunction must not end the method before the user knows about the simulation.
        const auto clearedMasks = library.ClearStatusMasks();
        check(GetTrueStatus(library));
    }
    for (int i = 0; i < 2; ++i) {
        library.Sleep(1s);
        check(library.GetAdditionalStatus());
    }
}

/// Returns the status in which the device reports the end. `restartCount` is that from before the calibration.
AdditionalStatus WaitForEndOfCalibration(CHARTBuiltInLibrary& library, int restartCount)
{
    library.DelayWithoutCancel(2s, progressText);
    if ((GetTrueStatus(library)[0] & calibrationRunning) == 0)
        library.AbortWith(library.GetRestartCount() != restartCount ? failedText : u"Failed to start Calibration");
    for (;;) {
        library.DelayWithoutCancel(5s, progressText);
        const AdditionalStatus status = GetTrueStatus(library);
        if ((status[0] & calibrationRunning) == 0)
            return status;
    }
}

bool ShowFailures(CHARTBuiltInLibrary& library, const AdditionalStatus& status)
{
    bool hasFailed = false;
    for (const auto& [statusByte, bit] : failures) {
        if ((status[statusByte] & bit) == 0)
            continue;
        library.DisplayXmtrStatus(device_specific_status_0 + static_cast<std::int32_t>(statusByte), bit);
        hasFailed = true;
    }
    return hasFailed;
}

template <std::invocable Read>
void ReadCalibratedValues(Read read)
try {
    read();
} catch (const CBuiltInAbortException&) {
    // The calibration is complete all the same.
}

template <int mode>
void Calibrate(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"remove_loop_from_auto"});
    library.AddAbortMethod(returnToNormal);
    library.Acknowledge(u"Perform Calibration");
    AbortIfBusy(library);
    library.ThrowIfCancelled(); // The window may have been closed since the user has agreed.

    // The reset clears the alarm of a failed calibration, but not its cause.
    bool& isValveInDoubt = library.GetEnvironment().isValveInDoubt;
    const auto formerStatus = static_cast<std::uint8_t>(library.GetDeviceValue(device_specific_status_3));
    isValveInDoubt = (formerStatus & notCalibrated) != 0;
    constexpr std::uint8_t failedCalibrationAlarm = 37;
    ResetFormerFailure(library, failedCalibrationAlarm);
    const int restartCount = library.GetRestartCount();
    const int interruptionCount = library.GetInterruptionCount();
    library.ValueAssign(lvAutoMode, mode);
    // The window may also have been closed during the reset. But when this has erased a failure, only the calibration
    // can show it again.
    constexpr std::uint8_t calibrationFailed = 0x20;
    if ((formerStatus & calibrationFailed) == 0)
        library.ThrowIfCancelled();
    // Until it has succeeded, the valve may have no air, or be blocked, so the loop must stay in manual.
    const CommandStatus status = library.Send(160, 0, [&] { isValveInDoubt = true; });
    if (status.responseCode == ResponseCodes::writeProtected.code)
        library.AbortWith(u"Device is in write protect mode");
    library.AbortIfRefused(160, status);

    const AdditionalStatus result = WaitForEndOfCalibration(library, restartCount);
    // A device that lost its power meanwhile reports no failure, but its calibration has ended.
    if (ShowFailures(library, result) || library.GetRestartCount() != restartCount)
        library.AbortWith(failedText);
    const bool mayHaveRestarted = library.GetInterruptionCount() != interruptionCount;
    ReadCalibratedValues([&] {
        library.ReadElements(128, lvDevInfoParmIdx, {2, 3});
        library.ReadElements(131, lvDevCtrlParmIdx, {0, 10});
        library.ReadElements(129, lvDevCalibParmIdx, {0, 1});
        library.ReadElements(128, lvDevInfoParmIdx, {0, 0});
        for (const std::int32_t command : {163, 157, 161})
            library.Send(command);
    });
    if (mayHaveRestarted)
        library.AbortWith(TextKey{u"CALIBRATION_NOT_CONFIRMED"});
    isValveInDoubt = false;
    library.AbortWith(u"Calibration Completed");
}

// Calibration of the input for the loop current

struct CurrentPoint
{
    double milliamperes;
    std::int32_t trimCommand;
    std::int32_t calibrationValue;
    TextKey announcement;
    TextKey completion;
};
constexpr CurrentPoint lowerPoint = {4, 45, 2, TextKey{u"fSpCalibration_1"}, TextKey{u"fSpCalibration_6"}};
constexpr CurrentPoint upperPoint = {20, 46, 3, TextKey{u"fSpCalibration_2"}, TextKey{u"fSpCalibration_7"}};

/// The device may have measured a wrong current. Then the valve doesn't follow the loop as it should.
struct DoubtfulResult
{
};

/// Fixes the current, and so the valve, only while the device measures it. Nobody else may change it meanwhile. Returns
/// the last answer, or the reason why there was nothing to measure.
std::variant<CommandAnswer, TextKey, DoubtfulResult> TrimCurrent(CHARTBuiltInLibrary& library,
                                                                 const CurrentPoint& point)
{
    constexpr std::int32_t fixCurrent = 40;
    CTemporaryStates states(library, TextKey{u"fSpCalibration_8"});
    const CommandAnswer lock = LockDevice(library, states);
    if (library.IsRefused(lock.command, lock.status))
        return lock;
    if (lock.status.deviceStatus & currentFixed)
        return TextKey{u"fSpCalibration_4"};
    if (IsSetpointSimulated(library))
        return TextKey{u"fSpCalibration_3"};
    if (states.MayHaveEnded())
        return DoubtfulResult();

    library.ThrowIfCancelled();
    library.ValueAssign(loopCurrent, point.milliamperes);
    const CommandStatus status = states.Begin(fixCurrent, 0, {fixCurrent, {loopCurrent, 0}});
    if (library.IsRefused(fixCurrent, status))
        return CommandAnswer{fixCurrent, status};
    bool mayHaveTrimmed = false;
    try {
        const CommandAnswer trim = {point.trimCommand,
                                    library.Send(point.trimCommand, 0, [&] { mayHaveTrimmed = true; })};
        // After a restart, the device measures whatever the loop carries.
        const bool wasCurrentFixed = !states.MayHaveEnded();
        if (states.End() && wasCurrentFixed)
            return trim;
    } catch (const CBuiltInAbortException&) {
        if (!mayHaveTrimmed)
            throw;
    }
    return DoubtfulResult();
}

template <const CurrentPoint& point>
void CalibrateCurrent(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(point.announcement);
    library.AddAbortMethod(returnToNormal);
    const auto result = TrimCurrent(library, point);
    if (std::holds_alternative<DoubtfulResult>(result)) { // An all-clear would contradict this, even after "Cancel".
        library.GetEnvironment().isValveInDoubt = true;
        return library.Acknowledge(TextKey{u"fSpCalibration_9"});
    }
    if (const auto* obstacle = std::get_if<TextKey>(&result))
        library.AbortWith(*obstacle);

    const auto [command, status] = std::get<CommandAnswer>(result);
    if (status.responseCode == ResponseCodes::writeProtected.code)
        library.AbortWith(TextKey{u"fSpCalibration_5"});
    library.AbortIfRefused(command, status);
    ReadCalibratedValues([&] {
        library.ReadElements(129, lvDevCalibParmIdx, {point.calibrationValue, point.calibrationValue});
    });
    library.Acknowledge(point.completion);
}

void LimitSetpoint(CHARTBuiltInLibrary& library)
{
    const auto& setpoint = dynamic_cast<CNumericParameter&>(library.GetDataSet().GetNumericParameter(vSp));
    const CNumericRange& range = setpoint.GetRange();
    library.ValueAssign(vSp, std::clamp(library.GetValue(vSp), range.minimum, range.maximum));
}

constexpr MethodDefinition rows[] = {
    Method(u"fAuto1", Calibrate<0>),
    Method(u"fAuto2", Calibrate<1>),
    Method(u"fPreSP", LimitSetpoint, {.showsStartScreen = false}),
    Method(u"fSpCalib4mA", CalibrateCurrent<lowerPoint>, {.showsStartScreen = false}),
    Method(u"fSpCalib20mA", CalibrateCurrent<upperPoint>, {.showsStartScreen = false}),
};

} // namespace

constinit const MethodTable calibrationMethods = rows;
