#pragma once

#include "device_model/methods/DeviceRestorer.h"
#include "device_model/methods/HARTBuiltInLibrary.h"

#include <cstdint>
#include <vector>

/// Puts the device into states that must end with the scope, such as a lock or a test mode. They end in the reverse
/// order. If the device can't be reached then, the user is warned, and they end once it can.
class CTemporaryStates
{
public:
    CTemporaryStates(CHARTBuiltInLibrary& library, TextKey warning) : m_library(library), m_warning(warning) {}
    ~CTemporaryStates() { End(); }
    CTemporaryStates(const CTemporaryStates&) = delete;
    CTemporaryStates& operator=(const CTemporaryStates&) = delete;

    /// Sends a command. `end` takes the device out of the state into which this command puts it.
    CommandStatus Begin(std::int32_t command, std::int32_t transaction, const RestoringCommand& end);
    /// The bit is set as long as all states of this scope last.
    void SetSign(const StateSign& sign) { m_sign = &sign; }
    /// Returns false when the device may still be in one of the states.
    bool End() noexcept;

private:
    struct State
    {
        RestoringCommand end;
        CommandEffect effect;
    };

    CHARTBuiltInLibrary& m_library;
    const TextKey m_warning;
    std::vector<State> m_states;
    const StateSign* m_sign = nullptr;
};
