#pragma once

#include "device_model/LockCommands.h"
#include "device_model/methods/HARTBuiltInLibrary.h"

#include <cstdint>

class CTemporaryStates;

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
