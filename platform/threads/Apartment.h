#pragma once

#include "platform/com/ComPtr.h"
#include "platform/threads/EventLoop.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <unordered_set>
#include <vector>

namespace Threading {

/// A chain of calls, whatever threads it runs through: the thread that began it, and how many it has entered since.
struct CallChain
{
    std::uint64_t firstThread = 0;
    std::uint32_t depth = 0;
};

/// The queue through which other threads call into a thread.
///
/// Every thread has one. It takes calls while the thread is joined (see `ApartmentScope`), and the thread serves them
/// whenever it waits.
class Apartment
{
public:
    /// An object of this thread that others hold. Only this thread looks into it, and empties it when it leaves.
    using HeldObject = std::shared_ptr<ComPtr<IUnknown>>;

    /// The apartment of the calling thread.
    static const std::shared_ptr<Apartment>& Current();

    Apartment();
    Apartment(const Apartment&) = delete;
    Apartment& operator=(const Apartment&) = delete;

    // For any thread.

    /// Runs the function on this thread and returns when it has ended; what it throws arrives at the caller. Meanwhile
    /// the caller's thread serves calls itself. False when this thread takes no calls any more: nothing was run then.
    bool Call(const std::function<void()>& function);

    /// Runs the function on this thread later, and returns at once. The function must not throw. One that is still
    /// queued when the thread leaves is destroyed there instead.
    bool Post(std::function<void()> function);

    /// Makes a wait of this thread check its condition again.
    void Wake();

    /// Releases the object on this thread.
    void Drop(HeldObject object);

    bool IsCurrent() const;
    bool HasEnded() const { return m_hasEnded; }

    // For this thread alone.

    HeldObject Hold(ComPtr<IUnknown> object);

    /// The chain that the running code belongs to.
    const CallChain& GetChain() const { return m_chains.back(); }

    /// Whether the running code, or code that waits below it, belongs to the chain from this depth on. That part of the
    /// chain can't end before the running code does.
    bool IsPartOf(const CallChain& chain) const;

    /// The one wait that all others use: serves calls until the condition holds or the time is up. Returns whether it
    /// holds. Call `Wake` after changing what the condition depends on.
    bool WaitUntil(const std::function<bool()>& isOver, std::chrono::milliseconds timeout) noexcept;

    /// Serves the calls that have arrived, then lets the event loop handle what is there.
    void Pump();
    void ServeCalls();

    /// Joins the loop of a UI toolkit to this thread's waits; null takes it away.
    void SetEventLoop(std::shared_ptr<IEventLoop> eventLoop);

private:
    friend class ApartmentScope;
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

    // Touched by this thread alone.
    std::vector<CallChain> m_chains;
    std::uint32_t m_joinCount = 0;
    std::unordered_set<HeldObject> m_heldObjects;
};

/// Joins the calling thread for the life of the object: from now on its objects can be called from other threads.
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
