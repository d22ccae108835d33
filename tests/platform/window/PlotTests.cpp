#include "platform/window/Plot.h"
#include "platform/window/PlotScale.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/ManualClock.h"

#include <QtTest>
#include <QtWidgets>
#include <cmath>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

std::string Labels(const std::vector<PlotTick>& ticks)
{
    QStringList labels;
    for (const PlotTick& tick : ticks)
        labels << tick.label;
    return labels.join(' ').toStdString();
}

/// Returns the pixels of this colour in the chart, without the legend above it.
QRegion FindLine(Plot& plot, QRgb colour)
{
    constexpr int legendHeight = 30;
    const QImage picture = plot.grab().toImage();
    QRegion line;
    for (int y = legendHeight; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (picture.pixel(x, y) == colour)
                line += QRect(x, y, 1, 1);
        }
    }
    return line;
}

/// Returns into how many parts the gaps divide a level line.
int CountParts(Plot& plot, QRgb colour)
{
    QRegion parts;
    for (const QRect& piece : FindLine(plot, colour))
        parts += QRect(piece.x(), 0, piece.width(), 1);
    return parts.rectCount();
}

constexpr QRgb red = 0xffff0000, blue = 0xff0000ff;

} // namespace

TEST(PlotScaleTests, MarksRoundValues)
{
    struct
    {
        double minimum, span, leastDistance;
        const char* labels;
    } const cases[] = {
        {0, 100, 14, "0 20 40 60 80 100"},
        {-40, 130, 20, "-40 -20 0 20 40 60 80"},
        {-0.25, 0.5, 0.15, "-0.2 0.0 0.2"},
        {79.5, 30, 3, "80 85 90 95 100 105"},
        {0, 1e6, 1.5e5, "0 200000 400000 600000 800000 1000000"},
    };
    for (const auto& [minimum, span, leastDistance, labels] : cases)
        EXPECT_EQ(Labels(FindTicks(minimum, span, leastDistance)), labels);
}

TEST(PlotScaleTests, MarksLocalTimes)
{
    const double noon = static_cast<double>(QDateTime(QDate(2024, 5, 17), QTime(12, 0)).toSecsSinceEpoch());
    EXPECT_EQ(Labels(FindTimeTicks(noon - 10, 300, 40)), "12:00:00 12:01:00 12:02:00 12:03:00 12:04:00");
    EXPECT_EQ(Labels(FindTimeTicks(noon - 10, 86400, 10000)), "12:00:00 15:00:00 18:00:00 21:00:00 00:00:00 03:00:00 "
                                                              "06:00:00 09:00:00");
}

TEST(PlotTests, FollowsTheTimeUnlessItIsHeld)
{
    ManualClock clock;
    Plot plot;
    plot.AddChannel({.title = "AP"});
    plot.ShowTime(5min);
    plot.FollowTime(true);
    plot.ShowOptions(true, {"Hold", "Zoom in", "Zoom out", "Show all"});
    const auto options = plot.findChildren<QAbstractButton*>();
    const double start = plot.GetXAxis().minimum;
    const auto appendAfter = [&](std::chrono::minutes time) {
        clock.Advance(time);
        plot.AppendNow(0, 50);
        return (plot.GetXAxis().minimum - start) / 60;
    };

    EXPECT_EQ(appendAfter(4min), 0);
    EXPECT_EQ(appendAfter(2min), 1);
    options[0]->click();
    EXPECT_EQ(appendAfter(2min), 1);
    options[0]->click();
    EXPECT_EQ(appendAfter(0min), 3);

    options[1]->click(); // the newest value stays where it is
    EXPECT_EQ(plot.GetXAxis().span, 150);
    EXPECT_EQ(plot.GetXAxis().GetMaximum(), start + 480);
    options[3]->click();
    EXPECT_EQ(plot.GetXAxis().minimum, start + 240);
    EXPECT_EQ(plot.GetXAxis().GetMaximum(), start + 480);
}

// A valve that stands far from where it should be is what the user must see.
TEST(PlotTests, ShowsValuesBeyondItsAxes)
{
    for (const double position : {95.0, 60.0, 80.0, 110.0, -3.0, 350.0}) {
        SCOPED_TRACE(position);
        Plot plot;
        plot.AddChannel({.colour = red, .valueAxis = {.minimum = 4, .span = 16}});
        plot.AddChannel({.colour = blue, .valueAxis = {.minimum = 80, .span = 30}});
        // Both lines are as high, each on its own axis. The second one lasts longer than planned.
        const double same = 4 + (position - 80) / 30 * 16;
        for (const QPointF point : {QPointF(0, same), QPointF(50, same)})
            plot.Append(0, point);
        for (const QPointF point : {QPointF(60, position), QPointF(150, position)})
            plot.Append(1, point);
        const QRect left = FindLine(plot, red).boundingRect();
        const QRect right = FindLine(plot, blue).boundingRect();
        EXPECT_GT(left.width(), 150);
        EXPECT_GT(right.width(), 300);
        EXPECT_EQ(left.center().y(), right.center().y());
    }
}

// Tests of the same valve have the same axis, wherever it stood before.
TEST(PlotTests, NeedsNoRoomForTheWayToTheTest)
{
    const auto findTop = [](const std::vector<double>& values) {
        Plot plot;
        plot.AddChannel({.colour = blue, .valueAxis = {.minimum = 80, .span = 30}, .hasApproach = true});
        double x = 0;
        for (const double value : values)
            plot.Append(0, {x += 10, value});
        plot.Append(0, {100, values.back()});
        return FindLine(plot, blue).boundingRect().top();
    };
    const int usual = findTop({95});
    EXPECT_EQ(findTop({40, 95}), usual);
    EXPECT_LT(findTop({95, 40, 95}), usual) << "The axis has become longer.";
    EXPECT_GT(findTop({40}), usual) << "The valve never arrives, but its line is there.";
}

TEST(PlotTests, LeavesGapsWhereNothingWasMeasured)
{
    Plot plot;
    plot.AddChannel({.colour = blue});
    plot.EndLines();
    plot.Append(0, {0, 50});
    EXPECT_TRUE(plot.IsBlank());
    plot.EndLines();
    EXPECT_FALSE(plot.IsBlank());
    plot.EndLines();
    plot.Append(0, {10, 50});
    plot.EndLines();
    EXPECT_FALSE(plot.HasLine());
    EXPECT_EQ(CountParts(plot, blue), 2) << "Each value is a dot.";
    for (const double x : {20.0, 40.0, std::nan(""), 60.0, 80.0})
        plot.Append(0, {x, 50});
    EXPECT_TRUE(plot.HasLine());
    EXPECT_EQ(CountParts(plot, blue), 4);
    for (const double x : {std::nan(""), 90.0, 90.01, std::nan("")})
        plot.Append(0, {x, 50});
    EXPECT_EQ(CountParts(plot, blue), 5) << "Two values at nearly the same time are a dot, too.";
    plot.Clear();
    plot.Append(0, {0, 50});
    plot.Append(0, {100, 50});
    EXPECT_EQ(CountParts(plot, blue), 1);
}

TEST(PlotTests, SavesItsPicture)
{
    const TemporaryFolder folder;
    Plot plot;
    plot.AddChannel({.title = "AP", .points = {{0, 0}, {100, 100}}});
    plot.resize(100, 50);
    plot.SaveImage(folder.Path() / "chart.png");
    EXPECT_EQ(QImage((folder.Path() / "chart.png").c_str()).size(), QSize(2040, 768));
    EXPECT_THROW(plot.SaveImage(folder.Path() / "missing" / "chart.png"), std::filesystem::filesystem_error);
}

// Files that users load may contain such values.
TEST(PlotTests, DrawsWhateverItIsGiven)
{
    for (const double value : {0.0, -1.0, 1e308, -1e308, std::nan(""), HUGE_VAL}) {
        Plot plot;
        plot.SetXAxis({.minimum = value, .span = 10});
        plot.AddChannel({});
        for (const QPointF point : {QPointF(0, value), QPointF(value, 0), QPointF(5, 5)})
            plot.Append(0, point);
        plot.grab();
        plot.SetXAxis({.minimum = 0, .span = value});
        plot.SetValueRange(0, value, value);
        plot.grab();
    }
}
