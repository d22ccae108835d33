#pragma once

#include "device_model/CommandIdentifier.h"

#include <cstdint>

/// Locks or unlocks a device. Only the tool that has locked it can unlock it.
inline const CCommandIdentifier WriteLock = {71, 0};
inline const CCommandIdentifier ReadLock = {76, 0};

/// Says what `WriteLock` does.
enum LockCode : std::uint8_t
{
    Unlock = 0,
    LockUntilRestart = 1,
    LockPermanently = 2,
    /// This keeps out even the master that has set it.
    LockForAll = 3,
};

/// Holds the bits that `ReadLock` returns.
enum LockStatus : std::uint8_t
{
    Locked = 0x01,
    LockedByPrimaryMaster = 0x04,
    LockedForAll = 0x08,
};
