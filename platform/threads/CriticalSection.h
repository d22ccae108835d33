#pragma once

#include <mutex>

namespace Threading {

/// The thread that holds this lock may take it again.
using CCriticalSection = std::recursive_mutex;

} // namespace Threading

/// Holds a lock until the end of the scope or an earlier `Unlock`. Does nothing for a null pointer.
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
