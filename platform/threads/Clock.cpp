#include "platform/threads/Clock.h"

#include "platform/threads/Wait.h"

#include <atomic>

namespace {

std::atomic<Clock*> testClock = nullptr;

} // namespace

std::chrono::milliseconds Clock::Now() const
{
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch());
}

std::chrono::system_clock::time_point Clock::CurrentTime() const
{
    return std::chrono::system_clock::now();
}

void Clock::Sleep(std::chrono::milliseconds duration)
{
    WaitWithMessagePump({}, duration);
}

Clock& GetClock()
{
    static Clock systemClock;
    Clock* const clock = testClock.load();
    return clock ? *clock : systemClock;
}

void SetClock(Clock* clock)
{
    testClock = clock;
}
