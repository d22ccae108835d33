#pragma once

#include "framework/StateObserver.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <optional>

/// Tells observers about the transitions that they wait for, in the order in which they registered.
///
/// Any thread may use it. An observer must outlive its trigger and every notification that is still running.
class CStateTracker
{
public:
    std::int32_t AddTrigger(DtmState from, DtmState to, IStateObserver& observer);
    std::int32_t AddTriggerFromAnyState(DtmState to, IStateObserver& observer);
    void RemoveTrigger(std::int32_t id);
    void ClearTriggers();

    /// An exception from an observer is logged, and the others are still called.
    void NotifyStateChanged(DtmState from, DtmState to, const Text& note) const;

private:
    struct Trigger
    {
        std::optional<DtmState> from;
        DtmState to;
        IStateObserver* observer;
    };
    std::int32_t Add(const Trigger& trigger);

    mutable std::mutex m_lock;
    std::map<std::int32_t, Trigger> m_triggers;
    std::int32_t m_lastId = 0;
};
