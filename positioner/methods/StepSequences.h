#pragma once

#include <cstdint>
#include <vector>

/// The tests that lead the valve through steps.
enum class StepTest : std::uint8_t
{
    FullStroke,
    NormalSteps,
    LargeSteps,
    SmallSteps,
};

/// The set points of a test, in tenths of a percent. Large and small steps grow away from the start.
std::vector<std::int32_t> GetSetPoints(StepTest test, std::int32_t start);
