#pragma once

#include <QPointF>
#include <QRgb>
#include <QWidget>
#include <array>
#include <chrono>
#include <filesystem>
#include <vector>

class QAbstractButton;

/// A chart of some channels over a common x axis. Each channel has a value axis of its own: that of the first stands
/// left, that of the second right, and further ones are not shown.
class Plot : public QWidget
{
public:
    struct Axis
    {
        QString title{};
        double minimum = 0;
        double span = 100;
        /// Of title and labels.
        QRgb colour = 0xff1f252b;

        double GetMaximum() const { return minimum + span; }
    };

    enum class Style
    {
        Solid,
        Dashed,
        /// Each pair of points is the upper edge of a bar.
        Bars,
    };

    struct Channel
    {
        QString title{};
        QRgb colour = 0xff0000ff;
        Style style = Style::Solid;
        Axis valueAxis{};
        std::vector<QPointF> points{};
    };

    explicit Plot(QWidget* parent = nullptr);

    /// Returns the index of the channel.
    std::size_t AddChannel(Channel channel);
    const Channel& GetChannel(std::size_t channel) const { return m_channels.at(channel); }
    void SetValueRange(std::size_t channel, double minimum, double span);

    void SetXAxis(Axis axis);
    const Axis& GetXAxis() const { return m_xAxis; }
    /// Lets the x axis show the time of day from now on. Its values are seconds since 1970 then.
    void ShowTime(std::chrono::seconds span);
    /// Whether the x axis moves on when a new value lies behind its end.
    void FollowTime(bool follows) { m_followsTime = follows; }

    /// A point that is no number is left out.
    void Append(std::size_t channel, QPointF point);
    void AppendNow(std::size_t channel, double value);
    void Clear();

    /// Shows buttons that hold the picture, and show less, more or all of the x axis. Their names are tooltips.
    void ShowOptions(bool areEnabled, const std::array<QString, 4>& names);

    /// Writes the chart without the buttons to a PNG file for a printed page, whatever the size of the window. Returns
    /// false when that has failed.
    bool SaveImage(const std::filesystem::path& file) const;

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
