#include "positioner/methods/DeviceLock.h"

#include "device_model/methods/TemporaryStates.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

CommandAnswer LockDevice(CHARTBuiltInLibrary& library, CTemporaryStates& states)
{
    constexpr std::int32_t writeLock = 71;
    constexpr std::int32_t readLock = 76;

    // A restart clears this bit, even if the lock is the user's own. A permanent lock stays, but it also keeps
    // everybody else from beginning a test.
    static constexpr StateSign lockSign = {readLock, lock_device_status_code, Locked};
    states.SetSign(lockSign);
    const CommandStatus status = library.Send(readLock);
    const auto lock = static_cast<std::uint8_t>(library.GetDeviceValue(lock_device_status_code));
    // Such a lock of the user would keep us out, too. So ours replaces it until the states end.
    constexpr std::uint8_t lockForAll = Locked | LockedByPrimaryMaster | LockedForAll;
    const bool isForAll = (lock & lockForAll) == lockForAll;
    if (library.IsRefused(readLock, status) || ((lock & Locked) && !isForAll))
        return {readLock, status};

    library.ValueAssign(lock_device_code, LockUntilRestart);
    const RestoringCommand end = {writeLock, {lock_device_code, isForAll ? LockForAll : Unlock}};
    return {writeLock, states.Begin(writeLock, 0, end)};
}
