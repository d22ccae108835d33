#pragma once

#include <iosfwd>
#include <span>

/// Holds the target and the position of a valve, in percent.
struct ResponseSample
{
    double target = 0;
    double position = 0;
};

/// Draws a chart with characters: "*" marks the valve's position, and "." the target where the valve missed it.
void PrintResponse(std::ostream& output, std::span<const ResponseSample> samples, double secondsPerSample);
