/*
 * Scales a chart to the range of the targets, draws the samples into a grid of characters, and
 * prints the grid from top to bottom with a time axis below. The positions don't affect the scale,
 * so whatever lies outside the grid is left out.
 */
#include "frame/ResponseChart.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <ostream>
#include <string>
#include <vector>

namespace {

constexpr int columns = 60;

/// Returns how many percent there are from one line to the next.
double FindStep(double range)
{
    // A range of 20 is too large for steps of 2, which reach 12, but fits steps of 5, which reach
    // 30. Ranges above 60 get steps of 20.
    constexpr double mostSteps = 6;
    for (const double step : {1, 2, 5, 10}) {
        if (range <= mostSteps * step)
            return step;
    }
    return 20;
}

} // namespace

void PrintResponse(std::ostream& output, std::span<const ResponseSample> samples, double secondsPerSample)
{
    if (samples.empty())
        return;
    const auto [lowest, highest] = std::ranges::minmax(samples, {}, &ResponseSample::target);
    const double step = FindStep(highest.target - lowest.target);
    // Leave an extra line at the top and at the bottom.
    const double top = (std::ceil(highest.target / step) + 1) * step;
    // Both edges are multiples of the step. Targets from 40 to 60 give steps of 5, a top of 65, a
    // bottom of 35 and 7 lines. A constant target of 50 still gets 3 lines.
    const double bottom = (std::floor(lowest.target / step) - 1) * step;

    std::vector<std::string> lines(static_cast<std::size_t>((top - bottom) / step) + 1, std::string(columns, ' '));
    const auto draw = [&](std::size_t column, double value, char character) {
        const auto line = std::lround((top - value) / step);
        if (line >= 0 && line < std::ssize(lines))
            lines[static_cast<std::size_t>(line)][column] = character;
    };
    for (std::size_t column = 0; column < columns; ++column) {
        // The division keeps the index below the number of samples. Of 600 samples, every tenth is
        // drawn; with 30, each fills two columns.
        const ResponseSample& sample = samples[column * samples.size() / columns];
        draw(column, sample.target, '.');
        // The position is drawn last, so it covers the target where both fall on the same line.
        draw(column, sample.position, '*');
    }

    output << std::fixed << std::setprecision(0);
    double value = top;
    for (const std::string& line : lines) {
        output << std::setw(7) << value << " % |" << line << '\n';
        value -= step;
    }
    // The lines have 11 characters before the chart, and the text up to "0 s" has 13. The width of
    // `columns - 2` therefore ends the duration below the last column.
    output << "          0 s" << std::setw(columns - 2) << static_cast<double>(samples.size()) * secondsPerSample
           << " s\n";
}
