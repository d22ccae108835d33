#include "platform/threads/Apartment.h"

#include "platform/threads/Clock.h"

#include <algorithm>
#include <exception>
#include <pthread.h>
#include <utility>

namespace Threading {

namespace {

std::atomic<std::uint64_t> lastId = 0;

/// This is separate from the thread's apartment, as objects may be released after the apartment has been destroyed.
thread_local std::uint64_t idOfThread = 0;

} // namespace

/// Describes a call whose caller waits for its end. It is on the caller's stack.
struct Apartment::PendingCall
{
    enum class State
    {
        Pending,
        Served,
        Refused,
    };

    const std::function<void()>& function;
    std::shared_ptr<Apartment> caller;
    CallChain chain;
    std::exception_ptr failure = nullptr;
    std::atomic<State> state = State::Pending;

    void Run()
    {
        Apartment& thread = *Current();
        thread.m_chains.push_back(chain);
        try {
            function();
        } catch (...) {
            failure = std::current_exception();
        }
        thread.m_chains.pop_back();
    }

    void End(Fate fate)
    {
        if (fate == Fate::Served)
            Run();

        // As soon as the state is set, the caller may continue, and this object is gone.
        const std::shared_ptr<Apartment> waiting = std::move(caller);
        state = fate == Fate::Served ? State::Served : State::Refused;
        waiting->Wake();
    }
};

/// Belongs to a thread, and ends its apartment.
struct Apartment::OfThread
{
    std::shared_ptr<Apartment> apartment = std::make_shared<Apartment>();
    ~OfThread() { apartment->m_hasEnded = true; }
};

/// A `thread_local` object would also end when its thread ends the process. But that thread then destroys the global
/// objects, which may still wait. What belongs to a key ends only with the thread. If the tool has used up all keys, it
/// never ends.
const std::shared_ptr<Apartment>& Apartment::Current()
{
    thread_local const OfThread* own = nullptr;
    if (!own) {
        static pthread_key_t key{};
        static const bool hasKey = pthread_key_create(&key, [](void*) { delete std::exchange(own, nullptr); }) == 0;
        own = new OfThread;
        if (hasKey)
            pthread_setspecific(key, own);
    }
    return own->apartment;
}

Apartment::Apartment() : m_id(++lastId), m_chains{{.firstThread = m_id}}
{
    idOfThread = m_id;
}

bool Apartment::IsCurrent() const
{
    return idOfThread == m_id;
}

bool Apartment::IsPartOf(const CallChain& chain) const
{
    return std::ranges::any_of(m_chains, [&](const CallChain& entered) {
        return entered.firstThread == chain.firstThread && entered.depth >= chain.depth;
    });
}

bool Apartment::Call(const std::function<void()>& function)
{
    if (IsCurrent()) {
        function();
        return true;
    }

    Apartment& caller = *Current();
    const CallChain& chain = caller.GetChain();
    PendingCall call{function, Current(), {chain.firstThread, chain.depth + 1}};
    if (!Enqueue([&call](Fate fate) { call.End(fate); }))
        return false;

    caller.WaitUntil([&call] { return call.state != PendingCall::State::Pending; }, Forever);
    if (call.failure)
        std::rethrow_exception(call.failure);
    return call.state == PendingCall::State::Served;
}

bool Apartment::Post(std::function<void()> function)
{
    return Enqueue([function = std::move(function)](Fate fate) noexcept {
        if (fate == Fate::Served)
            function();
    });
}

void Apartment::Wake()
{
    std::unique_lock lock(m_lock);
    m_isWoken = true;
    UnlockAndNotify(std::move(lock));
}

bool Apartment::Enqueue(Delivery delivery)
{
    std::unique_lock lock(m_lock);
    if (!m_isJoined)
        return false;
    m_deliveries.push_back(std::move(delivery));
    UnlockAndNotify(std::move(lock));
    return true;
}

void Apartment::UnlockAndNotify(std::unique_lock<std::mutex> lock)
{
    const std::shared_ptr<IEventLoop> eventLoop = m_eventLoop;
    lock.unlock();
    if (eventLoop)
        eventLoop->Wake();
    else
        m_arrival.notify_one();
}

bool Apartment::WaitUntil(const std::function<bool()>& isOver, std::chrono::milliseconds timeout) noexcept
{
    const std::chrono::milliseconds deadline = timeout == Forever ? Forever : GetClock().Now() + timeout;
    while (m_isIdle && m_idleWork && m_idleWork->isNeeded()) {
        const std::chrono::milliseconds start = GetClock().Now();
        const std::chrono::milliseconds next = start + m_idleWork->pause - m_idleDuration;
        const bool hasEnded = ServeUntil(isOver, std::min(next, deadline));
        m_idleDuration += GetClock().Now() - start;
        if (hasEnded || next > deadline)
            return hasEnded;
        DoIdleWork();
    }
    return ServeUntil(isOver, deadline);
}

void Apartment::DoIdleWork()
{
    m_isIdle = false; // The work has waits of its own.
    m_idleWork->run();
    m_isIdle = true;
    m_idleDuration = {};
}

bool Apartment::ServeUntil(const std::function<bool()>& isOver, std::chrono::milliseconds deadline)
{
    const bool isEndless = deadline == Forever;
    while (!isOver()) {
        const bool hasServed = ServeNext();
        if (!isEndless && GetClock().Now() >= deadline)
            return isOver();
        if (!hasServed)
            Block(isEndless ? Forever : GetClock().BlockingTime(deadline));
    }
    return true;
}

void Apartment::Block(std::chrono::milliseconds longest)
{
    std::unique_lock lock(m_lock);
    if (const std::shared_ptr<IEventLoop> eventLoop = m_eventLoop) {
        lock.unlock();
        eventLoop->ProcessEvents(longest);
        return;
    }

    const auto hasArrived = [this] { return m_isWoken || !m_deliveries.empty(); };
    if (longest == Forever)
        m_arrival.wait(lock, hasArrived);
    else
        m_arrival.wait_for(lock, longest, hasArrived);
    m_isWoken = false;
}

bool Apartment::ServeNext()
{
    std::unique_lock lock(m_lock);
    if (m_deliveries.empty())
        return false;
    const Delivery delivery = std::move(m_deliveries.front());
    m_deliveries.pop_front();
    lock.unlock();

    delivery(Fate::Served);
    return true;
}

void Apartment::ServeCalls()
{
    while (ServeNext()) {
    }
}

void Apartment::Pump()
{
    ServeCalls();
    std::unique_lock lock(m_lock);
    const std::shared_ptr<IEventLoop> eventLoop = m_eventLoop;
    lock.unlock();
    if (eventLoop)
        eventLoop->ProcessEvents(std::chrono::milliseconds::zero());
}

void Apartment::SetEventLoop(std::shared_ptr<IEventLoop> eventLoop)
{
    std::unique_lock lock(m_lock);
    m_eventLoop.swap(eventLoop);
    // Otherwise, calls that came earlier would wait until the next one arrives.
    UnlockAndNotify(std::move(lock));
}

Apartment::HeldObject Apartment::Hold(ComPtr<IUnknown> object)
{
    if (m_joinCount == 0)
        throw ComError(CO_E_NOTINITIALIZED);
    return *m_heldObjects.insert(std::make_shared<ComPtr<IUnknown>>(std::move(object))).first;
}

void Apartment::Drop(HeldObject object)
{
    const auto release = [this, object = std::move(object)] {
        m_heldObjects.erase(object);
        *object = nullptr;
    };
    // A thread that has left has released all its objects.
    if (IsCurrent())
        release();
    else
        Post(release);
}

void Apartment::Join()
{
    if (m_joinCount++ > 0)
        return;
    const std::lock_guard lock(m_lock);
    m_isJoined = true;
}

void Apartment::Leave()
{
    if (--m_joinCount > 0)
        return;

    std::deque<Delivery> refused;
    {
        const std::lock_guard lock(m_lock);
        m_isJoined = false;
        refused.swap(m_deliveries);
    }
    for (const Delivery& delivery : refused)
        delivery(Fate::Refused);

    for (const HeldObject& object : std::exchange(m_heldObjects, {}))
        *object = nullptr;
}

} // namespace Threading
