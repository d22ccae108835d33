#pragma once

#include "platform/threads/Clock.h"

#include <algorithm>
#include <atomic>
#include <cstdint>

/// A clock that runs faster than the machine's, so that nobody has to wait for a valve. It begins with the true time,
/// and is in force while it exists.
class FastClock final : public Clock
{
public:
    explicit FastClock(int factor) : m_factor(factor) { SetClock(this); }
    ~FastClock() override { SetClock(nullptr); }

    std::chrono::milliseconds Now() const override
    {
        return m_start + m_factor * (Clock::Now() - m_start) + std::chrono::milliseconds(m_skipped);
    }
    std::chrono::system_clock::time_point CurrentTime() const override { return m_startTime + (Now() - m_start); }
    std::chrono::milliseconds BlockingTime(std::chrono::milliseconds deadline) override
    {
        const std::chrono::milliseconds time = (deadline - Now()) / m_factor;
        return std::max(time, std::chrono::milliseconds(1));
    }

    /// Lets time pass at once. Whoever waits meanwhile may notice it a little later.
    void Skip(std::chrono::milliseconds duration) { m_skipped += duration.count(); }

private:
    const int m_factor;
    const std::chrono::milliseconds m_start = Clock::Now();
    const std::chrono::system_clock::time_point m_startTime = Clock::CurrentTime();
    std::atomic<std::int64_t> m_skipped = 0;
};
