#pragma once

#include <chrono>

/// Stands for a wait without a time limit.
constexpr std::chrono::milliseconds Forever = std::chrono::milliseconds::max();

/// Tells the time. All waits, sleeps and time stamps use it, so that tests can replace it.
class Clock
{
public:
    virtual ~Clock() = default;

    /// Returns the time since some moment in the past. It never goes back.
    virtual std::chrono::milliseconds Now() const;
    /// Returns the date and the time of day.
    virtual std::chrono::system_clock::time_point CurrentTime() const;
    /// Serves calls to objects of this thread meanwhile.
    virtual void Sleep(std::chrono::milliseconds duration);

    /// Returns how long a wait that ends at `deadline` may block before it must check the clock again.
    virtual std::chrono::milliseconds BlockingTime(std::chrono::milliseconds deadline) { return deadline - Now(); }
};

Clock& GetClock();

/// Lets tests replace the clock. The new one must outlive everything that uses it. Null restores the system's clock.
void SetClock(Clock* clock);
