#pragma once

#include <QString>
#include <vector>

struct PlotTick
{
    double value;
    QString label;

    friend bool operator==(const PlotTick&, const PlotTick&) = default;
};

/// Returns round values for the marks of an axis, at least `leastDistance` apart.
std::vector<PlotTick> FindTicks(double minimum, double span, double leastDistance);
/// Does the same for seconds since 1970, with the local time of day.
std::vector<PlotTick> FindTimeTicks(double minimum, double span, double leastDistance);
