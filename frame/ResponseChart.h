#pragma once

#include <iosfwd>
#include <span>

/// Where a valve should have been and where it was, in percent.
struct ResponseSample
{
    double target = 0;
    double position = 0;
};

/// Draws with characters, around the targets: "*" is where the valve was, and "." where it should have been instead.
void PrintResponse(std::ostream& output, std::span<const ResponseSample> samples, double secondsPerSample);
