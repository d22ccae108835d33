#pragma once

#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"
#include "runtime/ThreadRunner.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <functional>
#include <iterator>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <vector>

namespace Threading {

/// Passes items to a handler, one at a time, on a thread of its own. Any thread may use the queue.
///
/// Every accepted item is either served or removed, and then destroyed.
template <typename Item>
class CWorkerQueue
{
public:
    /// An exception of the handler is logged, and the next item follows.
    using Handler = std::function<void(Item&)>;
    using Predicate = std::function<bool(const Item&)>;

    CWorkerQueue() = default;
    ~CWorkerQueue() { Stop(); }
    CWorkerQueue(const CWorkerQueue&) = delete;
    CWorkerQueue& operator=(const CWorkerQueue&) = delete;

    /// The thread does the idle work while no item arrives or an item waits for the user, and the last work before it
    /// ends.
    ///
    /// Does nothing while the thread runs. Throws `std::runtime_error` when no thread can be started.
    void Start(
        Handler handler, IdleWork idleWork = {}, std::function<void()> lastWork = [] {})
    {
        const std::lock_guard lock(m_lock);
        if (m_worker.IsValid())
            return;
        m_isStarted = true;
        m_isPaused = false;
        m_worker = CThreadRunner::Start(
            [this, handler = std::move(handler), idleWork = std::move(idleWork), lastWork = std::move(lastWork)] {
                Serve(handler, idleWork);
                Try(lastWork);
            });
        if (!m_worker.IsValid()) {
            m_isStarted = false;
            throw std::runtime_error("CWorkerQueue: Thread creation failed!");
        }
    }

    /// Tells what happens to the items that are still waiting.
    enum class Pending
    {
        Serve,
        Remove,
    };

    /// Refuses new items and waits until the thread has served the others and ended, or until the time is up. Returns
    /// whether it has ended. If not, call it again.
    ///
    /// Throws a `CBaseException` and changes nothing when the calling code is itself part of a delivery, which couldn't
    /// end then.
    bool Stop(Pending pending = Pending::Serve, std::chrono::milliseconds timeout = Forever)
    {
        std::deque<std::unique_ptr<Item>> removed; // They are destroyed after the lock.
        std::unique_lock lock(m_lock);
        if (!m_worker.IsValid())
            return true;
        if (IsPartOfDelivery())
            throw CBaseException(ErrorCode::DtmIsBusy);
        const ThreadInfo worker = m_worker;
        if (pending == Pending::Remove)
            m_items.swap(removed);
        m_isStarted = false;
        m_isPaused = false;
        m_change.Set();
        lock.unlock();

        if (!WaitForHandlePumping(worker.GetHandle(), timeout))
            return false;

        lock.lock();
        if (m_worker == worker)
            m_worker.Close();
        return true;
    }

    /// Returns whether the queue has taken the item. If not, the caller keeps it.
    bool Push(std::unique_ptr<Item>&& item) { return Insert(std::move(item), End::Back); }
    bool PushFront(std::unique_ptr<Item>&& item) { return Insert(std::move(item), End::Front); }

    /// First tries to merge the item into a waiting one. `merge` returns whether the waiting item now covers both.
    bool PushOrMerge(std::unique_ptr<Item>&& item, const std::function<bool(Item& waiting, const Item& next)>& merge)
    {
        const std::lock_guard lock(m_lock);
        const auto isMerged = [&](const std::unique_ptr<Item>& waiting) { return merge(*waiting, *item); };
        return std::ranges::any_of(m_items, isMerged) || InsertLocked(std::move(item), End::Back);
    }

    /// Returns how many items it has removed.
    std::size_t RemoveIf(const Predicate& matches)
    {
        std::vector<std::unique_ptr<Item>> removed; // They are destroyed after the lock.
        const std::lock_guard lock(m_lock);
        const auto kept = std::stable_partition(m_items.begin(), m_items.end(),
                                                [&](const std::unique_ptr<Item>& item) { return !matches(*item); });
        std::move(kept, m_items.end(), std::back_inserter(removed));
        m_items.erase(kept, m_items.end());
        return removed.size();
    }

    /// Returns the number of waiting items, without the one that is being served.
    std::size_t GetCount() const
    {
        const std::lock_guard lock(m_lock);
        return m_items.size();
    }

    /// Returns whether no item is being served or waits.
    bool IsIdle()
    {
        const std::lock_guard lock(m_lock);
        return m_items.empty() && m_isIdle.TryTake();
    }

    bool IsRunning() const
    {
        const std::lock_guard lock(m_lock);
        return m_worker.IsValid();
    }

    /// Returns whether the calling code is itself part of a delivery, whose end it can't wait for.
    bool IsServingCaller() const
    {
        const std::lock_guard lock(m_lock);
        return IsPartOfDelivery();
    }

    enum class PauseMode
    {
        AtOnce,
        /// Gives the item that is being served a moment to end.
        WaitForWorker,
    };

    /// Serves no further item until `Resume`, or until an item is pushed while the queue is empty.
    void Pause(PauseMode mode)
    {
        {
            const std::lock_guard lock(m_lock);
            if (!m_isStarted)
                return;
            m_isPaused = true;
        }
        if (mode == PauseMode::WaitForWorker)
            WaitForHandlePumping(m_isIdle, std::chrono::milliseconds(100));
    }

    void Resume()
    {
        const std::lock_guard lock(m_lock);
        m_isPaused = false;
        m_change.Set();
    }

private:
    bool IsPartOfDelivery() const { return m_worker.IsValid() && Apartment::Current()->IsPartOf(m_delivery); }

    enum class End
    {
        Front,
        Back,
    };

    bool Insert(std::unique_ptr<Item>&& item, End end)
    {
        const std::lock_guard lock(m_lock);
        return InsertLocked(std::move(item), end);
    }

    bool InsertLocked(std::unique_ptr<Item>&& item, End end)
    {
        if (!m_isStarted)
            return false;
        if (m_items.empty())
            m_isPaused = false;
        m_items.insert(end == End::Front ? m_items.begin() : m_items.end(), std::move(item));
        m_change.Set();
        return true;
    }

    void Serve(const Handler& handler, const IdleWork& idleWork)
    {
        const IdleWork guardedWork = {idleWork.pause, idleWork.isNeeded, [&] { Try(idleWork.run); }};
        Apartment::Current()->SetIdleWork(&guardedWork);
        while (const std::unique_ptr<Item> item = Pop())
            Try([&] { handler(*item); });
        Apartment::Current()->SetIdleWork(nullptr);
    }

    template <typename Work>
    static void Try(const Work& work)
    {
        try {
            work();
        } catch (...) {
            LogCurrentException({});
        }
    }

    /// Waits for the next item. Returns null when the queue has stopped.
    std::unique_ptr<Item> Pop()
    {
        for (;;) {
            {
                const std::lock_guard lock(m_lock);
                m_delivery = Apartment::Current()->GetChain();
                m_isIdle.Set();
                if (!m_isPaused && !m_items.empty()) {
                    std::unique_ptr<Item> item = std::move(m_items.front());
                    m_items.pop_front();
                    m_isIdle.Reset();
                    return item;
                }
                if (!m_isPaused && !m_isStarted)
                    return nullptr;
            }
            const IdleTime idleTime;
            WaitForHandlePumping(m_change);
        }
    }

    mutable std::mutex m_lock;
    std::deque<std::unique_ptr<Item>> m_items;
    ThreadInfo m_worker;
    /// This is the call chain of the item that is being served.
    CallChain m_delivery;
    bool m_isStarted = false;
    bool m_isPaused = false;
    CEvent m_change{CEvent::Mode::AutoReset};
    CEvent m_isIdle{CEvent::Mode::ManualReset, true};
};

} // namespace Threading
