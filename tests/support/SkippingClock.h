#pragma once

#include "platform/threads/Clock.h"

#include <atomic>

/// The time of the machine, but nobody has to wait: a sleep moves it on, and so can the test. It is in force while it
/// exists.
class SkippingClock final : public Clock
{
public:
    SkippingClock() { SetClock(this); }
    ~SkippingClock() override { SetClock(nullptr); }

    std::chrono::milliseconds Now() const override { return Clock::Now() + m_skipped.load(); }
    std::chrono::system_clock::time_point CurrentTime() const override
    {
        return Clock::CurrentTime() + m_skipped.load();
    }
    void Sleep(std::chrono::milliseconds duration) override { Skip(duration); }

    void Skip(std::chrono::milliseconds duration)
    {
        for (auto skipped = m_skipped.load(); !m_skipped.compare_exchange_weak(skipped, skipped + duration);)
            ;
    }

private:
    std::atomic<std::chrono::milliseconds> m_skipped{};
};
