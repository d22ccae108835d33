#include "positioner/methods/DeviceLock.h"

#include "device_model/methods/TemporaryStates.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

CommandAnswer LockDevice(CHARTBuiltInLibrary& library, CTemporaryStates& states)
{
    constexpr std::int32_t writeLock = 71;
    constexpr std::int32_t readLock = 76;
    enum LockCode
    {
        Unlock = 0,
        LockUntilRestart = 1,
        LockForAll = 3,
    };

    // Whoever takes over after a restart can begin his work without a lock. The user's own lock ends with it, too.
    static constexpr StateSign lockSign = {readLock, lock_device_status_code, Locked};
    states.SetSign(lockSign);
    const CommandStatus status = library.Send(readLock);
    const auto lock = static_cast<std::uint8_t>(library.GetDeviceValue(lock_device_status_code));
    // This lock of the user would keep us out, too.
    constexpr std::uint8_t lockForAll = Locked | LockedByPrimaryMaster | LockedForAll;
    const bool isForAll = (lock & lockForAll) == lockForAll;
    if (library.IsRefused(readLock, status) || ((lock & Locked) && !isForAll))
        return {readLock, status};

    library.ValueAssign(lock_device_code, LockUntilRestart);
    const RestoringCommand end = {writeLock, {lock_device_code, isForAll ? LockForAll : Unlock}};
    return {writeLock, states.Begin(writeLock, 0, end)};
}
