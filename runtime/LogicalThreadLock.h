#pragma once

#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"

#include <cstdint>
#include <mutex>

namespace Threading {

/// A lock that belongs to a chain of calls: when the chain comes back on whatever thread, it passes.
///
/// Whoever waits for it serves calls. Take it with a `CScopedLock`.
class CLogicalThreadLock
{
public:
    /// Throws `std::runtime_error` where waiting would never end: the lock's owner waits on this thread, below the call
    /// that asks for the lock.
    void Lock();
    void Unlock();

private:
    bool TryLock(Apartment& thread);
    void Take(const CallChain& chain);

    std::mutex m_lock;
    CEvent m_wake{CEvent::Mode::AutoReset};
    /// The chain as it was when the lock was taken first.
    CallChain m_owner;
    std::uint32_t m_depth = 0;
    std::uint32_t m_waiting = 0;
};

/// Holds a lock to the end of the scope. A null pointer means that there is nothing to lock.
class CScopedLock
{
public:
    explicit CScopedLock(CLogicalThreadLock* lock) : m_lock(lock)
    {
        if (m_lock)
            m_lock->Lock();
    }
    ~CScopedLock()
    {
        if (m_lock)
            m_lock->Unlock();
    }
    CScopedLock(const CScopedLock&) = delete;
    CScopedLock& operator=(const CScopedLock&) = delete;

private:
    CLogicalThreadLock* m_lock;
};

} // namespace Threading
