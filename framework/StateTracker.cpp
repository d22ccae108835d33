/*
 * Keeps triggers under increasing ids and, on a transition, calls the observers whose trigger
 * matches. The lock covers only the map; the observers run after its release, on the thread that
 * notifies.
 */
#include "framework/StateTracker.h"

#include "runtime/BaseException.h"

#include <vector>

std::int32_t CStateTracker::AddTrigger(DtmState from, DtmState to, IStateObserver& observer)
{
    return Add({from, to, &observer});
}

std::int32_t CStateTracker::AddTriggerFromAnyState(DtmState to, IStateObserver& observer)
{
    return Add({std::nullopt, to, &observer});
}

std::int32_t CStateTracker::Add(const Trigger& trigger)
{
    const std::lock_guard lock(m_lock);
    // Ids start at 1 and grow, so the map's order is the order of registration.
    m_triggers.emplace(++m_lastId, trigger);
    return m_lastId;
}

void CStateTracker::RemoveTrigger(std::int32_t id)
{
    const std::lock_guard lock(m_lock);
    m_triggers.erase(id);
}

void CStateTracker::ClearTriggers()
{
    const std::lock_guard lock(m_lock);
    m_triggers.clear();
}

void CStateTracker::NotifyStateChanged(DtmState from, DtmState to, const Text& note) const
{
    std::vector<IStateObserver*> observers;
    {
        const std::lock_guard lock(m_lock);
        for (const auto& [id, trigger] : m_triggers) {
            // An empty `from` takes the actual state's value here and so matches every start
            // state.
            if (trigger.to == to && trigger.from.value_or(from) == from)
                observers.push_back(trigger.observer);
        }
    }

    // Without the lock, an observer may add or remove triggers; that counts from the next
    // notification.
    for (IStateObserver* observer : observers) {
        try {
            observer->OnStateChanged(from, to, note);
        } catch (...) {
            LogCurrentException({});
        }
    }
}
