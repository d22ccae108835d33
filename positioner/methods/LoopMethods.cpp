#include "device_model/methods/DeviceRestorer.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/services/IIdentificationService.h"
#include "positioner/methods/DeviceLock.h"
#include "positioner/methods/DeviceStatus.h"
#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// Returns whether the device says that its valve follows the control loop. A calibration takes minutes, and the device
/// goes on with it whatever has ended the method.
bool IsValveReleased(CHARTBuiltInLibrary& library)
try {
    const CHARTMethodEnvironment& environment = library.GetEnvironment();
    environment.restorer.Continue();
    if (!environment.identification.IsSameDeviceConnected() ||
        environment.restorer.IsAnythingLeftFor(environment.identification.GetDeviceId()))
        return false;

    library.GetMasks().ClearStatusMasks(); // A device with a malfunction still says what it does.
    const AdditionalStatus status = library.GetAdditionalStatus();
    const auto deviceStatus = static_cast<std::uint8_t>(library.GetDeviceValue(device_status));
    constexpr std::uint8_t localOperation = 0x01;
    constexpr std::uint8_t deviationTooLong = 0x80;
    return !IsSimulated(status) && (status[0] & (anyFunctionRunning | localOperation | positionOutOfRange)) == 0 &&
           (status[1] & deviationTooLong) == 0 && (status[2] & sensorOrDriveDefect) == 0 &&
           (status[3] & notCalibrated) == 0 && (status[8] & variableSimulated) == 0 &&
           (deviceStatus & (currentFixed | malfunction)) == 0 && !IsSetpointSimulated(library);
} catch (const CBuiltInAbortException&) {
    return false;
}

void ReturnToNormal(CHARTBuiltInLibrary& library)
{
    const bool isInDoubt = library.GetEnvironment().isValveInDoubt;
    library.Acknowledge(!isInDoubt && IsValveReleased(library) ? TextKey{u"loop_may_be_returned_to_auto"}
                                                               : TextKey{u"loop_must_stay_in_manual"});
}

void WarnBeforeSending(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"remove_from_auto_befor_send"});
}

bool Confirms(CHARTBuiltInLibrary& library, TextKey question)
{
    return library.SelectFromList(question, GetLanguageText(TextKey{u"yes_no"})) == 0;
}

/// Returns the question whether to change the lock. Our tool is the primary master, unless a gateway is in between.
TextKey GetLockQuestion(std::uint8_t lockStatus)
{
    if (!(lockStatus & Locked))
        return TextKey{u"device_unlocked"};
    return lockStatus & LockedByPrimaryMaster ? TextKey{u"device_locked"} : TextKey{u"device_locked_by_other"};
}

/// From then on, the lock is the user's. The device may have obeyed even when its answer is lost.
void ChangeLock(CHARTBuiltInLibrary& library, LockCode code)
{
    library.ValueAssign(lock_device_code, code);
    const CommandStatus status =
        library.Send(WriteLock.commandNumber, 0, [&] { library.GetEnvironment().restorer.LeaveLockToUser(); });
    library.AbortIfRefused(WriteLock.commandNumber, status);
}

/// Shows the new state after each change, so that the user can change it again.
void LockOrUnlock(CHARTBuiltInLibrary& library)
{
    library.GetMasks().ClearStatusMasks();
    library.SendOrAbort(ReadLock.commandNumber);
    for (;;) {
        const auto lockStatus = static_cast<std::uint8_t>(library.GetDeviceValue(lock_device_status_code));
        if (!Confirms(library, GetLockQuestion(lockStatus)))
            return;
        if (lockStatus & Locked)
            ChangeLock(library, Unlock);
        else
            ChangeLock(library, Confirms(library, TextKey{u"make_permanent"}) ? LockPermanently : LockUntilRestart);
        library.SendOrAbort(ReadLock.commandNumber);
    }
}

constexpr MethodDefinition rows[] = {
    Method(u"return_to_normal", ReturnToNormal,
           {.label = u"aborting_return_to_normal", .help = u"", .showsStartScreen = false}),
    Method(u"warning_message", WarnBeforeSending, {.label = u"set_loop_to_manual", .help = u""}),
    Method(u"lock_unlock_device", LockOrUnlock, {.label = u"*", .help = u"*_help"}),
};

} // namespace

constinit const MethodTable loopMethods = rows;
