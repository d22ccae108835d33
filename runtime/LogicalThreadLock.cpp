#include "runtime/LogicalThreadLock.h"

#include "platform/threads/Wait.h"

#include <stdexcept>

namespace Threading {

void CLogicalThreadLock::Lock()
{
    Apartment& thread = *Apartment::Current();
    if (TryLock(thread))
        return;

    WaitForHandlePumping(m_wake);
    const std::lock_guard lock(m_lock);
    --m_waiting;
    Take(thread.GetChain());
}

bool CLogicalThreadLock::TryLock(Apartment& thread)
{
    const std::lock_guard lock(m_lock);
    const bool isFree = m_depth == 0 && m_waiting == 0; // Threads that are already waiting come first.
    const bool isOwned = m_depth > 0 && m_owner.firstThread == thread.GetChain().firstThread;
    if (isFree || isOwned) {
        Take(thread.GetChain());
        return true;
    }

    if (m_depth > 0 && thread.IsPartOf(m_owner))
        throw std::runtime_error("::WaitForEvent failed!");
    ++m_waiting;
    return false;
}

void CLogicalThreadLock::Take(const CallChain& chain)
{
    if (m_depth++ == 0)
        m_owner = chain;
}

void CLogicalThreadLock::Unlock()
{
    const std::lock_guard lock(m_lock);
    if (--m_depth == 0 && m_waiting > 0)
        m_wake.Set();
}

} // namespace Threading
