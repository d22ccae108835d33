#pragma once

#include "framework/StateTracker.h"
#include "interfaces/DTMStatus.h"

#include <mutex>
#include <string_view>

std::u16string_view StateName(DtmState state);
std::u16string_view ConditionName(FdtCall call);
std::u16string_view ConditionName(FrameCall call);

/// Returns whether a frame of this version accepts the call while the instance is in this state.
bool IsConditionAllowed(FrameCall call, DtmState state, Fdt::Version version);

/// Holds the state of an instance, and knows which transitions are legal and which calls a state allows.
class CDTMStateMachine
{
public:
    DtmState GetState() const;
    /// Throws InvalidStateTransition when the transition is refused. Nothing happens when the state stays the same.
    void SetState(DtmState state, const Text& note = {}, StateChange change = StateChange::Checked);

    bool IsConditionAllowed(FdtCall call) const;
    CStateTracker& GetStateTracker() { return m_tracker; }

private:
    mutable std::mutex m_lock;
    DtmState m_state = DtmState::Up;
    CStateTracker m_tracker;
};
