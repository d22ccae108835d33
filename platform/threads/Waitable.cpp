#include "platform/threads/Waitable.h"

#include "platform/threads/Apartment.h"

#include <algorithm>
#include <functional>

namespace Threading {

bool Waitable::TryTakeAll(std::initializer_list<Waitable*> objects)
{
    // All threads must lock the objects in the same order.
    std::vector<Waitable*> sorted(objects);
    std::ranges::sort(sorted, std::less());
    std::vector<std::unique_lock<std::mutex>> locks;
    for (Waitable* object : sorted)
        locks.emplace_back(object->m_lock);

    if (!std::ranges::all_of(sorted, &Waitable::HasSignal))
        return false;
    std::ranges::for_each(sorted, &Waitable::TakeSignal);
    return true;
}

void Waitable::AddWaiter(Apartment& thread)
{
    const std::lock_guard lock(m_lock);
    m_waiters.push_back(&thread);
}

void Waitable::RemoveWaiter(Apartment& thread)
{
    const std::lock_guard lock(m_lock);
    m_waiters.erase(std::ranges::find(m_waiters, &thread));
}

void Waitable::WakeWaiters()
{
    for (Apartment* thread : m_waiters)
        thread->Wake();
}

} // namespace Threading
