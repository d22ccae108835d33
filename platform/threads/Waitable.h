#pragma once

#include <initializer_list>
#include <mutex>
#include <vector>

namespace Threading {

class Apartment;

/// Threads can wait for such an object with the functions of Wait.h.
class Waitable
{
public:
    Waitable() = default;
    virtual ~Waitable() = default;
    Waitable(const Waitable&) = delete;
    Waitable& operator=(const Waitable&) = delete;

    /// Returns whether a wait for the object is over. Takes the signal if it ends only one wait.
    bool TryTake()
    {
        const std::lock_guard lock(m_lock);
        return TakeSignal();
    }

    /// Takes the signals of all objects if all are signalled, otherwise none. No object may occur twice.
    static bool TryTakeAll(std::initializer_list<Waitable*> objects);

    void AddWaiter(Apartment& thread);
    void RemoveWaiter(Apartment& thread);

protected:
    /// This is called with the lock held.
    virtual bool TakeSignal() = 0;
    /// Returns what `TakeSignal` would return. Override it when taking the signal changes the object.
    virtual bool HasSignal() { return TakeSignal(); }

    /// Call it, with the lock held, after a change that may end a wait.
    void WakeWaiters();

    std::mutex m_lock;

private:
    std::vector<Apartment*> m_waiters;
};

} // namespace Threading
