#include "positioner/methods/DeviceLock.h"

#include "device_model/methods/TemporaryStates.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

CommandAnswer LockDevice(CHARTBuiltInLibrary& library, CTemporaryStates& states)
{
    constexpr std::int32_t writeLock = 71;
    constexpr std::int32_t readLock = 76;

    CommandAnswer answer = {readLock, library.Send(readLock)};
    const auto lock = static_cast<std::uint8_t>(library.GetDeviceValue(lock_device_status_code));
    const bool isLocked = lock & Locked;
    // Somebody else may take his lock back at any time.
    if (library.IsRefused(readLock, answer.status) || (isLocked && !(lock & LockedByPrimaryMaster)))
        return answer;

    // A lock for all would keep us out, too. So ours replaces it until the states end.
    const bool isForAll = isLocked && (lock & LockedForAll);
    if (!isLocked || isForAll) {
        library.ValueAssign(lock_device_code, LockUntilRestart);
        const RestoringCommand end = {writeLock, {lock_device_code, isForAll ? LockForAll : Unlock}};
        answer = {writeLock, states.Begin(writeLock, 0, end)};
    }
    states.SetLocked();
    return answer;
}
