#pragma once

#include "device_model/methods/HARTBuiltInLibrary.h"

#include <cstdint>

class CTemporaryStates;

/// Holds the bits of the lock status.
enum LockStatus : std::uint8_t
{
    Locked = 0x01,
    LockedByPrimaryMaster = 0x04,
    LockedForAll = 0x08,
};

/// Says what the lock command does.
enum LockCode : std::uint8_t
{
    Unlock = 0,
    LockUntilRestart = 1,
    LockPermanently = 2,
    /// This keeps out even the master that has set it.
    LockForAll = 3,
};

struct CommandAnswer
{
    std::int32_t command;
    CommandStatus status;
};

/// Keeps other tools from changing the device until the states end. Returns the last answer, which may be a refusal.
///
/// A device that is already locked stays as it is. If the lock is the user's, it does the same. If it is somebody
/// else's, the device refuses what follows.
CommandAnswer LockDevice(CHARTBuiltInLibrary& library, CTemporaryStates& states);
