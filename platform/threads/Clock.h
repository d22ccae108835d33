#pragma once

#include <chrono>

/// A wait without end.
constexpr std::chrono::milliseconds Forever = std::chrono::milliseconds::max();

/// The time as all code sees it. Waits, sleeps and time stamps go by it, so that a test can put its own in place.
class Clock
{
public:
    virtual ~Clock() = default;

    /// The time since some moment in the past; nobody can set it back.
    virtual std::chrono::milliseconds Now() const;
    /// The time of day and the date.
    virtual std::chrono::system_clock::time_point CurrentTime() const;
    /// Calls to objects of this thread are served meanwhile.
    virtual void Sleep(std::chrono::milliseconds duration);

    /// How long a wait that ends at `deadline` may block before it looks at the clock again.
    virtual std::chrono::milliseconds BlockingTime(std::chrono::milliseconds deadline) { return deadline - Now(); }
};

Clock& GetClock();

/// For tests. The clock must outlive everything that uses it. Null restores the system's clock.
void SetClock(Clock* clock);
