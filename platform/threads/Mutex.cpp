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

bool CMutex::TakeSignal()
{
    const std::shared_ptr<Apartment>& taker = Apartment::Current();
    if (m_owner == taker) {
        ++m_depth;
        return true;
    }
    if (m_owner && !m_owner->HasEnded())
        return false;
    m_owner = taker;
    m_depth = 1;
    return true;
}

} // namespace Threading
