#pragma once

#include "platform/threads/Clock.h"

#include <mutex>

/// Can run faster than the machine's clock, so that nobody has to wait for a valve. It starts at the real time, and the
/// whole program uses it while it exists.
class FastClock final : public Clock
{
public:
    FastClock() { SetClock(this); }
    ~FastClock() override { SetClock(nullptr); }

    std::chrono::milliseconds Now() const override;
    std::chrono::system_clock::time_point CurrentTime() const override { return m_startTime + (Now() - m_start); }
    std::chrono::milliseconds BlockingTime(std::chrono::milliseconds deadline) override;

    /// Moves the time forward. Waiting threads may notice it a little later.
    void Skip(std::chrono::milliseconds duration);

    /// Speeds up the clock by a factor until the end of the scope. The machine's own work then seems to take longer by
    /// the same factor, so use it only while everything waits for the device.
    class Hurry
    {
    public:
        Hurry(FastClock& clock, int factor) : m_clock(clock), m_formerFactor(clock.SetFactor(factor)) {}
        ~Hurry() { m_clock.SetFactor(m_formerFactor); }
        Hurry(const Hurry&) = delete;
        Hurry& operator=(const Hurry&) = delete;

    private:
        FastClock& m_clock;
        const int m_formerFactor;
    };

private:
    std::chrono::milliseconds GetTime() const { return m_time + m_factor * (Clock::Now() - m_machineTime); }
    /// Returns the old factor.
    int SetFactor(int factor);

    const std::chrono::milliseconds m_start = Clock::Now();
    const std::chrono::system_clock::time_point m_startTime = Clock::CurrentTime();

    mutable std::mutex m_lock;
    int m_factor = 1;
    /// Both clocks had these times when the factor was last changed.
    std::chrono::milliseconds m_time = m_start;
    std::chrono::milliseconds m_machineTime = m_start;
};
