#include "platform/threads/Waitable.h"

#include "platform/threads/Apartment.h"

#include <algorithm>

namespace Threading {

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
