#pragma once

#include <initializer_list>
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

    /// Whether a wait for it is over. This also takes a signal that ends only one wait.
    bool TryTake()
    {
        const std::lock_guard lock(m_lock);
        return TakeSignal();
    }

    /// Takes the signals of all objects when all are signalled, or none. No object may occur twice.
    static bool TryTakeAll(std::initializer_list<Waitable*> objects);

    void AddWaiter(Apartment& thread);
    void RemoveWaiter(Apartment& thread);

protected:
    /// Called with the lock held.
    virtual bool TakeSignal() = 0;
    /// What `TakeSignal` would return. Override it when taking the signal changes the object.
    virtual bool HasSignal() { return TakeSignal(); }

    /// Call it, with the lock held, after a change that may end a wait.
    void WakeWaiters();

    std::mutex m_lock;

private:
    std::vector<Apartment*> m_waiters;
};

} // namespace Threading
