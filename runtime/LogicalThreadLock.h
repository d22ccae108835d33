#pragma once

#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"

#include <cstdint>
#include <mutex>

namespace Threading {

/// Locks for a chain of calls. The chain can take the lock again on any thread that it reaches.
///
/// A thread that waits for the lock serves calls meanwhile. Take it with a `CScopedLock`.
class CLogicalThreadLock
{
public:
    /// Throws `std::runtime_error` when the wait would never end, because the owner can't continue before this call
    /// returns.
    void Lock();
    void Unlock();

private:
    bool TryLock(Apartment& thread);
    void Take(const CallChain& chain);

    std::mutex m_lock;
    CEvent m_wake{CEvent::Mode::AutoReset};
    /// This is the chain as it was when it took the lock first.
    CallChain m_owner;
    std::uint32_t m_depth = 0;
    std::uint32_t m_waiting = 0;
};

/// Holds a lock until the end of the scope. Does nothing for a null pointer.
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
