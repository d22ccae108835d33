#include "positioner/methods/StepSequences.h"

std::vector<std::int32_t> GetSetPoints(StepTest test, std::int32_t start)
{
    switch (test) {
    case StepTest::FullStroke:
        return {0, 1000, 0};
    case StepTest::NormalSteps:
        return {0, 250, 500, 750, 1000, 750, 500, 250, 0};
    default:
        break;
    }

    std::vector<std::int32_t> setPoints = {start};
    const auto visit = [&](std::int32_t distance) {
        setPoints.push_back(start + distance);
        setPoints.push_back(start);
    };
    if (test == StepTest::LargeSteps) {
        for (std::int32_t distance = 100; distance <= 700; distance += 100)
            visit(distance);
    } else {
        for (const std::int32_t distance : {5, 10, 20, 40, 80, 100}) {
            visit(distance);
            visit(-distance);
        }
    }
    return setPoints;
}
