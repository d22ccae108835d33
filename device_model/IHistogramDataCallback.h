#pragma once

#include <span>

/// Takes the points of a histogram. There are as many x values as y values.
class IHistogramDataCallback
{
public:
    virtual ~IHistogramDataCallback() = default;
    virtual void AddValues(std::span<const float> xValues, std::span<const float> yValues) = 0;
};
