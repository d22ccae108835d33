#pragma once

#include "device_model/methods/DeviceRestorer.h"
#include "device_model/methods/HARTBuiltInLibrary.h"

#include <cstdint>

/// Puts the device into states that must end with the scope, such as a lock or a test mode. They end in the reverse
/// order. If the device can't be reached then, the user is warned, and they end once it can.
class CTemporaryStates
{
public:
    CTemporaryStates(CHARTBuiltInLibrary& library, TextKey warning);
    ~CTemporaryStates() { End(); }
    CTemporaryStates(const CTemporaryStates&) = delete;
    CTemporaryStates& operator=(const CTemporaryStates&) = delete;

    /// Sends a command. `end` takes the device out of the state into which this command puts it.
    CommandStatus Begin(std::int32_t command, std::int32_t transaction, const RestoringCommand& end);
    /// Call it when the device is locked, before the other states begin.
    void SetLocked() { m_states.isLocked = true; }
    /// Returns false when the device may still be in one of the states.
    bool End() noexcept;

private:
    CHARTBuiltInLibrary& m_library;
    const TextKey m_warning;
    DeviceStates m_states;
};
