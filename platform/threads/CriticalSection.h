#pragma once

#include <mutex>

namespace Threading {

/// A lock that the thread that holds it may take again.
using CCriticalSection = std::recursive_mutex;

} // namespace Threading

/// Holds a lock to the end of the scope, or to an early `Unlock`. A null pointer means that there is nothing to lock.
class CAutoLock
{
public:
    explicit CAutoLock(Threading::CCriticalSection& lock) : CAutoLock(&lock) {}
    explicit CAutoLock(Threading::CCriticalSection* lock) : m_lock(lock)
    {
        if (m_lock)
            m_lock->lock();
    }
    ~CAutoLock() { Unlock(); }
    CAutoLock(const CAutoLock&) = delete;
    CAutoLock& operator=(const CAutoLock&) = delete;

    void Unlock()
    {
        if (m_lock)
            m_lock->unlock();
        m_lock = nullptr;
    }

private:
    Threading::CCriticalSection* m_lock;
};
