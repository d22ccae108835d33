/*
 * Scales the machine's time under a lock.
 */
#include "frame/FastClock.h"

#include <algorithm>
#include <utility>

using std::chrono::milliseconds;

milliseconds FastClock::Now() const
{
    const std::lock_guard lock(m_lock);
    return GetTime();
}

milliseconds FastClock::BlockingTime(milliseconds deadline)
{
    const std::lock_guard lock(m_lock);
    // Wait in short steps, as the clock may speed up meanwhile.
    constexpr milliseconds longest(100);
    // With 600 ms left and a factor of 10, this gives 60 ms; a passed deadline gives 1 ms.
    return std::clamp((deadline - GetTime()) / m_factor, milliseconds(1), longest);
}

void FastClock::Skip(milliseconds duration)
{
    const std::lock_guard lock(m_lock);
    m_time += duration;
}

int FastClock::SetFactor(int factor)
{
    const std::lock_guard lock(m_lock);
    // Must precede the new factor, which would otherwise scale past time too.
    m_time = GetTime();
    m_machineTime = Clock::Now();
    return std::exchange(m_factor, factor);
}
