#pragma once

#include "device_model/methods/DeviceRestorer.h"
#include "device_model/methods/HARTBuiltInLibrary.h"

#include <cstdint>
#include <functional>
#include <optional>

/// Puts the device into states that must end with the scope, such as a lock or a test mode. They end in the reverse
/// order. If the device can't be reached then, the user is warned, and they end once it can.
class CTemporaryStates
{
public:
    CTemporaryStates(CHARTBuiltInLibrary& library, TextKey warning);
    ~CTemporaryStates() { End(); }
    CTemporaryStates(const CTemporaryStates&) = delete;
    CTemporaryStates& operator=(const CTemporaryStates&) = delete;

    // Lock the device first. Then nobody else can change its states, and the lock tells whether they still last.

    /// Locks the device with the stored lock code. `unlock` ends this.
    CommandStatus Lock(const RestoringCommand& unlock);
    /// Call this one instead when the user has already locked the device. His lock stays.
    void RelyOnLockOfUser();

    /// Sends a command. `end` takes the device out of the state into which this command puts it.
    CommandStatus Begin(std::int32_t command, std::int32_t transaction, const RestoringCommand& end);
    /// Returns whether the device may have restarted since the first state began. Then somebody else may already work
    /// with it.
    bool MayHaveEnded() const;
    /// Returns false when the device may still be in one of the states.
    bool End() noexcept;

private:
    /// Calls `addState` unless the device has refused the command.
    CommandStatus Send(std::int32_t command, std::int32_t transaction, const std::function<void()>& addState);
    /// Forgets what has ended with a restart.
    void FollowRestarts();

    CHARTBuiltInLibrary& m_library;
    const TextKey m_warning;
    DeviceStates m_states;
    /// This is the number of interruptions before the first state. It is empty until then.
    std::optional<int> m_firstInterruptionCount;
};
