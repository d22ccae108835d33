#pragma once

#include "platform/threads/Clock.h"

#include <atomic>
#include <chrono>
#include <cstdint>
#include <mutex>
#include <thread>

/// A clock that stands still until the test moves it. It is in force while it exists.
///
/// A sleep moves it on by itself and returns at once. A wait with a time limit ends when the test lets its time pass.
class ManualClock : public Clock
{
public:
    ManualClock() { SetClock(this); }
    ~ManualClock() override { SetClock(nullptr); }

    std::chrono::milliseconds Now() const override { return std::chrono::milliseconds(m_now); }
    std::chrono::system_clock::time_point CurrentTime() const override
    {
        return std::chrono::sys_seconds(std::chrono::seconds(1'700'000'000)) + Now();
    }
    void Sleep(std::chrono::milliseconds duration) override { Advance(duration); }

    void Advance(std::chrono::milliseconds duration) { m_now += duration.count(); }

    /// Waits until a thread waits with a time limit, and lets just that time pass.
    void AdvanceToNextDeadline()
    {
        {
            const std::lock_guard lock(m_lock);
            m_deadline = 0; // It may be that of a wait that is over.
        }
        for (;; std::this_thread::yield()) {
            const std::lock_guard lock(m_lock);
            if (m_deadline <= m_now)
                continue;
            m_now = m_deadline;
            return;
        }
    }

    std::chrono::milliseconds BlockingTime(std::chrono::milliseconds deadline) override
    {
        const std::lock_guard lock(m_lock);
        m_deadline = deadline.count();
        return std::chrono::milliseconds(1); // The time stands still, but the waiting thread looks again soon.
    }

private:
    std::atomic<std::int64_t> m_now = 1000;
    std::mutex m_lock;
    std::int64_t m_deadline = 0;
};
