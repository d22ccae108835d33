#include "platform/time/Clock.h"

#include <atomic>

using ClockFunction = std::chrono::system_clock::time_point (*)();

static std::atomic<ClockFunction> currentClock = &std::chrono::system_clock::now;

std::chrono::system_clock::time_point CurrentTime()
{
    return currentClock.load()();
}

void SetClock(ClockFunction clock)
{
    currentClock = clock ? clock : &std::chrono::system_clock::now;
}
