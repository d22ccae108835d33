#include "positioner/methods/DeviceLock.h"

#include "device_model/methods/TemporaryStates.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

CommandAnswer LockDevice(CHARTBuiltInLibrary& library, CTemporaryStates& states)
{
    const CommandAnswer answer = {ReadLock.commandNumber, library.Send(ReadLock.commandNumber)};
    if (library.IsRefused(answer.command, answer.status))
        return answer;
    const auto lock = static_cast<std::uint8_t>(library.GetDeviceValue(lock_device_status_code));
    const bool isLocked = lock & Locked;
    const bool isLockOfUser = isLocked && (lock & LockedByPrimaryMaster);
    // A lock for all would keep us out, too. So ours replaces it until the states end.
    const bool isForAll = isLockOfUser && (lock & LockedForAll);
    if (!isLocked || isForAll) {
        library.ValueAssign(lock_device_code, LockUntilRestart);
        const std::int32_t formerLock = isForAll ? LockForAll : Unlock;
        return {WriteLock.commandNumber, states.Lock({WriteLock.commandNumber, {lock_device_code, formerLock}})};
    }
    if (isLockOfUser) // Somebody else may take his lock back at any time.
        states.RelyOnLockOfUser();
    return answer;
}
