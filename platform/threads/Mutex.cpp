#include "platform/threads/Mutex.h"

#include "platform/threads/Apartment.h"
#include "platform/threads/Wait.h"

namespace Threading {

bool CMutex::Wait(std::chrono::milliseconds timeout)
{
    return WaitForHandlePumping(*this, timeout);
}

void CMutex::Release()
{
    const std::lock_guard lock(m_lock);
    if (m_owner != Apartment::Current() || --m_depth > 0)
        return;
    m_owner = nullptr;
    WakeWaiters();
}

bool CMutex::HasSignal()
{
    return !m_owner || m_owner == Apartment::Current() || m_owner->HasEnded();
}

bool CMutex::TakeSignal()
{
    if (!HasSignal())
        return false;
    const std::shared_ptr<Apartment>& taker = Apartment::Current();
    m_depth = m_owner == taker ? m_depth + 1 : 1;
    m_owner = taker;
    return true;
}

} // namespace Threading
