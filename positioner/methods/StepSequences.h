#pragma once

#include <cstdint>
#include <vector>

/// Names the tests that move the valve in steps.
enum class StepTest : std::uint8_t
{
    FullStroke,
    NormalSteps,
    LargeSteps,
    SmallSteps,
};

/// Returns the set points of a test in tenths of a percent. Large and small step tests move further away from the start
/// each time.
std::vector<std::int32_t> GetSetPoints(StepTest test, std::int32_t start);
