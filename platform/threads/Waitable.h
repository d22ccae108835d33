#pragma once

#include <mutex>
#include <vector>

namespace Threading {

class Apartment;

/// Something that a thread can wait for with the functions of Wait.h.
class Waitable
{
public:
    Waitable() = default;
    virtual ~Waitable() = default;
    Waitable(const Waitable&) = delete;
    Waitable& operator=(const Waitable&) = delete;

    /// Whether a wait for it is over. What only one waiter may have is taken by that.
    bool TryTake()
    {
        const std::lock_guard lock(m_lock);
        return TakeSignal();
    }

    void AddWaiter(Apartment& thread);
    void RemoveWaiter(Apartment& thread);

protected:
    /// Called with the lock held.
    virtual bool TakeSignal() = 0;

    /// Call it, with the lock held, after a change that may end a wait.
    void WakeWaiters();

    std::mutex m_lock;

private:
    std::vector<Apartment*> m_waiters;
};

} // namespace Threading
