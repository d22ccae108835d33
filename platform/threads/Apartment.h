#pragma once

#include "platform/com/ComPtr.h"
#include "platform/threads/EventLoop.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <unordered_set>
#include <utility>
#include <vector>

namespace Threading {

/// Identifies a chain of calls across threads by the thread that began it. `depth` counts the threads that it has
/// entered since.
struct CallChain
{
    std::uint64_t firstThread = 0;
    std::uint32_t depth = 0;
};

/// Describes work that can wait until a thread has time for it.
struct IdleWork
{
    /// The thread does the work again when it has been idle for so long.
    std::chrono::milliseconds pause{};
    std::function<bool()> isNeeded = [] { return false; };
    /// This must not throw.
    std::function<void()> run{};
};

/// Lets other threads call functions on a thread.
///
/// Every thread has an apartment. It accepts calls while the thread is joined (see `ApartmentScope`), and the thread
/// serves them whenever it waits.
class Apartment
{
public:
    /// Holds an object of this thread for other threads. Only this thread uses the inner pointer, and clears it when it
    /// leaves.
    using HeldObject = std::shared_ptr<ComPtr<IUnknown>>;

    /// Returns the apartment of the calling thread.
    static const std::shared_ptr<Apartment>& Current();

    Apartment();
    Apartment(const Apartment&) = delete;
    Apartment& operator=(const Apartment&) = delete;

    // Any thread may call these.

    /// Runs the function on this thread and returns when it has ended. Its exceptions are thrown to the caller. The
    /// caller's thread serves calls meanwhile. Returns false without running the function when this thread accepts no
    /// calls.
    bool Call(const std::function<void()>& function);

    /// Runs the function on this thread later, and returns at once. The function must not throw. If it is still queued
    /// when the thread leaves, it is destroyed there without running.
    bool Post(std::function<void()> function);

    /// Makes a wait of this thread check its condition again.
    void Wake();

    /// Releases the object on this thread.
    void Drop(HeldObject object);

    bool IsCurrent() const;
    bool HasEnded() const { return m_hasEnded; }

    // Only this thread may call these.

    HeldObject Hold(ComPtr<IUnknown> object);

    /// Returns the chain that the running code belongs to.
    const CallChain& GetChain() const { return m_chains.back(); }

    /// Returns whether the running code, or code that waits for it on this thread, belongs to the chain from this depth
    /// on. That part of the chain can't end before the running code does.
    bool IsPartOf(const CallChain& chain) const;

    /// Serves calls until the condition holds or the time is up. Returns whether it holds. All other waits use this
    /// one. Call `Wake` after you have changed something that the condition depends on.
    bool WaitUntil(const std::function<bool()>& isOver, std::chrono::milliseconds timeout) noexcept;

    /// Sets the work that this thread does in its `IdleTime`. It must outlive the thread's waits. Null ends this.
    void SetIdleWork(const IdleWork* work) { m_idleWork = work; }

    /// Serves the calls that have arrived, then lets the event loop handle the events that have arrived.
    void Pump();
    void ServeCalls();

    /// Makes the waits of this thread run the event loop of a UI toolkit. Null removes it.
    void SetEventLoop(std::shared_ptr<IEventLoop> eventLoop);

private:
    friend class ApartmentScope;
    friend class IdleTime;
    struct PendingCall;
    struct OfThread;

    enum class Fate
    {
        Served,
        /// The thread had already left.
        Refused,
    };
    using Delivery = std::function<void(Fate)>;

    void Join();
    void Leave();

    bool Enqueue(Delivery delivery);
    bool ServeUntil(const std::function<bool()>& isOver, std::chrono::milliseconds deadline);
    void DoIdleWork();
    bool ServeNext();
    void Block(std::chrono::milliseconds longest);
    void UnlockAndNotify(std::unique_lock<std::mutex> lock);

    const std::uint64_t m_id;
    std::atomic<bool> m_hasEnded = false;

    std::mutex m_lock;
    std::condition_variable m_arrival;
    std::deque<Delivery> m_deliveries;
    std::shared_ptr<IEventLoop> m_eventLoop;
    bool m_isJoined = false;
    bool m_isWoken = false;

    // Only this thread uses the following members.
    std::vector<CallChain> m_chains;
    std::uint32_t m_joinCount = 0;
    std::unordered_set<HeldObject> m_heldObjects;
    const IdleWork* m_idleWork = nullptr;
    bool m_isIdle = false;
    /// This is how long the thread has been idle since it last did its idle work.
    std::chrono::milliseconds m_idleDuration{};
};

/// Lets the calling thread do its idle work whenever it waits during the life of the object. Use it around a wait for
/// the user, which can take hours.
class IdleTime
{
public:
    IdleTime() : m_wasIdle(std::exchange(Apartment::Current()->m_isIdle, true)) {}
    ~IdleTime() { Apartment::Current()->m_isIdle = m_wasIdle; }
    IdleTime(const IdleTime&) = delete;
    IdleTime& operator=(const IdleTime&) = delete;

private:
    const bool m_wasIdle;
};

/// Joins the calling thread for the life of the object. Meanwhile, other threads can call the thread's objects.
///
/// When the outermost scope ends, the thread releases all its objects that other threads hold, and later calls fail.
class ApartmentScope
{
public:
    ApartmentScope() { Apartment::Current()->Join(); }
    ~ApartmentScope() { Apartment::Current()->Leave(); }
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
};

} // namespace Threading
