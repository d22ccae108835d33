#include "platform/window/PlotScale.h"

#include <QDateTime>
#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr int mostTicks = 100;

/// Marks the axis at all multiples of the step, counted from `origin`.
std::vector<PlotTick> Mark(double minimum, double span, double step, double origin,
                           const std::function<QString(double)>& print)
{
    std::vector<PlotTick> ticks;
    const double tolerance = step * 1e-6;
    const double first = std::ceil((minimum - origin - tolerance) / step) * step + origin;
    for (int index = 0; index < mostTicks; ++index) {
        const double value = first + index * step;
        if (!(value <= minimum + span + tolerance))
            break;
        ticks.push_back({value, print(value)});
    }
    return ticks;
}

} // namespace

std::vector<PlotTick> FindTicks(double minimum, double span, double leastDistance)
{
    const double power = std::pow(10, std::floor(std::log10(leastDistance)));
    double step = power;
    for (const double factor : {2, 5, 10})
        if (step < leastDistance)
            step = factor * power;
    const int decimals = std::max(0, -static_cast<int>(std::floor(std::log10(step) + 1e-9)));
    return Mark(minimum, span, step, 0, [&](double value) {
        return QString::number(std::abs(value) < step / 2 ? 0 : value, 'f', decimals); // no -0
    });
}

std::vector<PlotTick> FindTimeTicks(double minimum, double span, double leastDistance)
{
    constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;
    constexpr double steps[] = {1,      2,          5,          10,          15,          30,
                                minute, 2 * minute, 5 * minute, 10 * minute, 15 * minute, 30 * minute,
                                hour,   2 * hour,   3 * hour,   6 * hour,    12 * hour};
    const auto* const found = std::ranges::lower_bound(steps, leastDistance);
    const double step = found != std::end(steps) ? *found : std::ceil(leastDistance / day) * day;
    const int offset = QDateTime::fromSecsSinceEpoch(static_cast<qint64>(minimum)).offsetFromUtc();
    return Mark(minimum, span, step, -offset,
                [](double value) { return QDateTime::fromSecsSinceEpoch(std::llround(value)).toString("HH:mm:ss"); });
}
