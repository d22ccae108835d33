#pragma once

#include "tests/support/ManualClock.h"

/// A clock for tests with one thread: a wait with a time limit lets its time pass at once, unless the signal is there.
class PassingClock final : public ManualClock
{
public:
    std::chrono::milliseconds BlockingTime(std::chrono::milliseconds deadline) override
    {
        if (deadline > Now())
            Advance(deadline - Now());
        return {};
    }
};
