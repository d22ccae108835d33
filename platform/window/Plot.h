#pragma once

#include <QPointF>
#include <QRgb>
#include <QWidget>
#include <array>
#include <chrono>
#include <filesystem>
#include <vector>

class QAbstractButton;

/// Draws a chart of channels over a common x axis. Each channel has its own value axis. The first is on the left, the
/// second on the right, and further ones are not shown.
class Plot : public QWidget
{
public:
    struct Axis
    {
        QString title{};
        double minimum = 0;
        double span = 100;
        /// The title and the labels have this colour.
        QRgb colour = 0xff1f252b;

        double GetMaximum() const { return minimum + span; }
    };

    enum class Style
    {
        Solid,
        Dashed,
        /// Each pair of points is the top edge of a bar.
        Bars,
    };

    struct Channel
    {
        QString title{};
        QRgb colour = 0xff0000ff;
        Style style = Style::Solid;
        /// The chart shows more than this axis when a value lies beyond it.
        Axis valueAxis{};
        std::vector<QPointF> points{};
        /// A new line begins at each of these points.
        std::vector<std::size_t> gaps{};
        /// The line may begin beyond its axis and come there. The chart has no room for the way, unless the line never
        /// arrives.
        bool hasApproach = false;
    };

    explicit Plot(QWidget* parent = nullptr);

    /// Returns the index of the channel.
    std::size_t AddChannel(Channel channel);
    const Channel& GetChannel(std::size_t channel) const { return m_channels.at(channel); }
    void SetValueAxis(std::size_t channel, Axis axis);
    void SetValueRange(std::size_t channel, double minimum, double span);

    void SetXAxis(Axis axis);
    const Axis& GetXAxis() const { return m_xAxis; }
    /// Makes the x axis show the time of day. Its values are then seconds since 1970.
    void ShowTime(std::chrono::seconds span);
    /// Sets whether the x axis moves on when a new value is beyond its end.
    void FollowTime(bool follows) { m_followsTime = follows; }

    /// Leaves a gap in place of a point that isn't a number.
    void Append(std::size_t channel, QPointF point);
    void AppendNow(std::size_t channel, double value);
    /// Leaves a gap before the next points. Call it when nothing is measured for a while. A line that ends with its
    /// first point is drawn as a dot.
    void EndLines();
    void Clear();
    /// Returns whether there is a line to see. A single point draws none.
    bool HasLine() const;
    /// Returns whether there is neither a line nor a dot.
    bool IsBlank() const;

    /// Shows buttons that hold the chart, and show less, more or all of the x axis. The names are their tooltips.
    void ShowOptions(bool areEnabled, const std::array<QString, 4>& names);

    /// Saves the chart without the buttons as a PNG file. Its size fits a printed page, whatever the window's size.
    /// Throws a `std::filesystem::filesystem_error` when that fails.
    void SaveImage(const std::filesystem::path& file) const;

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void Draw(QPainter& painter, QSize size) const;
    void Follow(double x);
    void Hold(bool holds);
    void Zoom(double factor);
    void ShowAll();
    void PlaceOptions();

    Axis m_xAxis;
    std::vector<Channel> m_channels;
    bool m_showsTime = false;
    bool m_followsTime = false;
    bool m_isHeld = false;
    std::vector<QAbstractButton*> m_options;
};
