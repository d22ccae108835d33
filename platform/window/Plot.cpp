#include "platform/window/Plot.h"

#include "platform/files/AtomicFile.h"
#include "platform/threads/Clock.h"
#include "platform/window/Look.h"
#include "platform/window/PlotScale.h"
#include "platform/window/QtText.h"

#include <QAbstractButton>
#include <QBuffer>
#include <QPainter>
#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr QRgb grid = 0xffe3e6e9, axisLine = 0xff808080;
constexpr QSize standardSize(680, 256);
constexpr int textPixels = 11;
constexpr int optionSize = 24;
/// This space to the right of the buttons is for the title of the right axis.
constexpr int optionMargin = 90;
constexpr double shortestTime = 5, longestTime = 30 * 24 * 60 * 60;

double Now()
{
    return std::chrono::duration<double>(GetClock().CurrentTime().time_since_epoch()).count();
}

bool IsUsable(const Plot::Axis& axis)
{
    constexpr double largest = 1e12, smallest = 1e-9;
    return std::abs(axis.minimum) < largest && axis.span < largest &&
           axis.span > std::max(smallest, std::abs(axis.minimum) * smallest);
}

/// Collects how far values lie beyond the ends of an axis, in shares of its span.
class Overhang
{
public:
    void Include(double value, const Plot::Axis& axis)
    {
        const double share = (value - axis.minimum) / axis.span;
        m_lowest = std::min(m_lowest, share);
        m_highest = std::max(m_highest, share);
    }

    /// Returns the axis with room for the values, or as it is when they are too far away to be real.
    Plot::Axis Widen(const Plot::Axis& axis) const
    {
        // It grows by a tenth at a time, so that noise doesn't move it.
        constexpr double step = 0.1, noise = 0.01;
        const double lowest = std::floor((m_lowest + noise) / step) * step;
        const double highest = std::ceil((m_highest - noise) / step) * step;
        Plot::Axis wide = axis;
        wide.minimum += lowest * axis.span;
        wide.span *= highest - lowest;
        return IsUsable(wide) ? wide : axis;
    }

private:
    double m_lowest = 0;
    double m_highest = 1;
};

/// Returns the x axis with room for all points. A test can take longer than planned.
Plot::Axis FitXAxis(const Plot::Axis& axis, const std::vector<Plot::Channel>& channels)
{
    Overhang overhang;
    for (const Plot::Channel& channel : channels) {
        for (const QPointF point : channel.points)
            overhang.Include(point.x(), axis);
    }
    return overhang.Widen(axis);
}

/// Returns the first point that needs room on the value axis.
auto FindStart(const Plot::Channel& channel)
{
    const auto arrival = std::ranges::find_if(channel.points, [&](const QPointF point) {
        return channel.valueAxis.minimum <= point.y() && point.y() <= channel.valueAxis.GetMaximum();
    });
    return channel.hasApproach && arrival != channel.points.end() ? arrival : channel.points.begin();
}

/// Returns the value axes with room for all points between the ends of the x axis. They grow by the same share, so that
/// lines which meet still do.
std::vector<Plot::Axis> FitValueAxes(const std::vector<Plot::Channel>& channels, const Plot::Axis& xAxis)
{
    Overhang overhang;
    for (const Plot::Channel& channel : channels) {
        for (auto point = FindStart(channel); point != channel.points.end(); ++point) {
            if (xAxis.minimum <= point->x() && point->x() <= xAxis.GetMaximum())
                overhang.Include(point->y(), channel.valueAxis);
        }
    }
    std::vector<Plot::Axis> axes;
    for (const Plot::Channel& channel : channels)
        axes.push_back(overhang.Widen(channel.valueAxis));
    return axes;
}

/// Draws the sign of a button, so that it is sharp at every scaling.
class OptionButton : public QAbstractButton
{
public:
    using Sign = void (*)(QPainter& painter, bool isChecked);

    OptionButton(Sign sign, QWidget* parent) : QAbstractButton(parent), m_sign(sign)
    {
        resize(optionSize, optionSize);
        setFocusPolicy(Qt::TabFocus);
    }

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        if (isEnabled() && (isDown() || isChecked() || underMouse() || hasFocus()))
            painter.fillRect(rect(), QColor(isDown() || isChecked() ? Colour::Selected : Colour::Page));
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(QColor(isEnabled() ? Colour::Quiet : Colour::Line), 1.5));
        painter.translate(4, 4); // the signs are 16 x 16
        m_sign(painter, isChecked());
    }

    void enterEvent(QEnterEvent*) override { update(); }
    void leaveEvent(QEvent*) override { update(); }

private:
    const Sign m_sign;
};

void DrawHold(QPainter& painter, bool isHeld)
{
    painter.setBrush(painter.pen().color());
    painter.setPen(Qt::NoPen);
    if (isHeld)
        return painter.drawPolygon(QPolygonF({{5, 3}, {13, 8}, {5, 13}}));
    painter.drawRect(QRectF(4.5, 3.5, 2.5, 9));
    painter.drawRect(QRectF(9, 3.5, 2.5, 9));
}

void DrawLens(QPainter& painter)
{
    painter.drawEllipse(QPointF(6.5, 6.5), 4.75, 4.75);
    painter.drawLine(QPointF(10, 10), QPointF(14, 14));
    painter.drawLine(QPointF(4.25, 6.5), QPointF(8.75, 6.5));
}

void DrawZoomIn(QPainter& painter, bool)
{
    DrawLens(painter);
    painter.drawLine(QPointF(6.5, 4.25), QPointF(6.5, 8.75));
}

void DrawZoomOut(QPainter& painter, bool)
{
    DrawLens(painter);
}

void DrawShowAll(QPainter& painter, bool)
{
    for (int corner = 0; corner < 4; ++corner) {
        painter.drawPolyline(QPolygonF({{2.5, 6}, {2.5, 2.5}, {6, 2.5}}));
        painter.translate(16, 0);
        painter.rotate(90);
    }
}

/// Converts values to positions between the axes.
class Canvas
{
public:
    Canvas(QSize size, bool hasRightAxis, const Plot::Axis& xAxis)
        : m_area(QPoint(48, 33),
                 QPoint(size.width() - (hasRightAxis ? 50 : 21), size.height() - (xAxis.title.isEmpty() ? 26 : 40)))
        , m_width(size.width())
        , m_xAxis(xAxis)
    {
    }

    int GetWidth() const { return m_width; }
    const QRect& GetArea() const { return m_area; }
    double GetX(double x) const { return m_area.left() + (x - m_xAxis.minimum) / m_xAxis.span * m_area.width(); }
    double GetY(double y, const Plot::Axis& axis) const
    {
        return m_area.bottom() + 1 - (y - axis.minimum) / axis.span * m_area.height();
    }
    QPointF Place(QPointF point, const Plot::Axis& valueAxis) const
    {
        constexpr double far = 1e5; // the painter can't count higher than that
        return {std::clamp(GetX(point.x()), -far, far), std::clamp(GetY(point.y(), valueAxis), -far, far)};
    }
    bool Shows(QPointF from, QPointF to) const
    {
        return std::max(from.x(), to.x()) >= m_xAxis.minimum && std::min(from.x(), to.x()) <= m_xAxis.GetMaximum();
    }

private:
    const QRect m_area;
    const int m_width;
    const Plot::Axis& m_xAxis;
};

/// Collects the points of a line. Many points in one column of pixels are reduced to at most four.
class LinePath
{
public:
    void Add(QPointF point)
    {
        if (m_count == 0 || std::floor(point.x()) != std::floor(m_first.x())) {
            EndColumn();
            m_first = m_low = m_high = point;
        }
        m_low = std::min(m_low, point, IsAbove);
        m_high = std::max(m_high, point, IsAbove);
        m_last = point;
        ++m_count;
    }

    QPolygonF Take()
    {
        EndColumn();
        return std::exchange(m_points, {});
    }
    bool IsEmpty() const { return m_count == 0; }

private:
    static bool IsAbove(const QPointF& left, const QPointF& right) { return left.y() < right.y(); }

    void EndColumn()
    {
        if (m_count > 0)
            m_points << m_first;
        if (m_count > 2)
            m_points << m_low << m_high;
        if (m_count > 1)
            m_points << m_last;
        m_count = 0;
    }

    QPolygonF m_points;
    QPointF m_first, m_low, m_high, m_last;
    int m_count = 0;
};

QPen GetPen(const Plot::Channel& channel)
{
    switch (channel.style) {
    case Plot::Style::Dashed: {
        QPen pen(QColor(channel.colour), 1.5);
        pen.setDashPattern({5, 2});
        pen.setCapStyle(Qt::FlatCap);
        return pen;
    }
    case Plot::Style::Bars:
        return QPen(QColor(channel.colour), 1);
    default:
        return QPen(QColor(channel.colour), 2, Qt::SolidLine, Qt::FlatCap, Qt::RoundJoin);
    }
}

void DrawLine(QPainter& painter, const Canvas& canvas, const Plot::Channel& channel, const Plot::Axis& valueAxis)
{
    painter.setBrush(Qt::NoBrush);
    LinePath path;
    auto gap = channel.gaps.begin();
    for (std::size_t index = 1; index < channel.points.size(); ++index) {
        const QPointF from = channel.points[index - 1];
        const QPointF to = channel.points[index];
        const bool isGap = gap != channel.gaps.end() && *gap == index;
        if (isGap)
            ++gap;
        if (isGap || !canvas.Shows(from, to)) {
            painter.drawPolyline(path.Take());
            continue;
        }
        if (path.IsEmpty())
            path.Add(canvas.Place(from, valueAxis));
        path.Add(canvas.Place(to, valueAxis));
    }
    painter.drawPolyline(path.Take());
}

/// Draws the points that stand alone between two gaps, and the lines that are too short to be seen.
void DrawDots(QPainter& painter, const Canvas& canvas, const Plot::Channel& channel, const Plot::Axis& valueAxis)
{
    constexpr double diameter = 4;
    painter.setPen(QPen(QColor(channel.colour), diameter, Qt::SolidLine, Qt::RoundCap));
    std::size_t start = 0;
    for (const std::size_t end : channel.gaps) {
        const QPointF first = channel.points[start];
        const QPointF last = channel.points[end - 1];
        if (canvas.Shows(first, last) &&
            QLineF(canvas.Place(first, valueAxis), canvas.Place(last, valueAxis)).length() < diameter)
            painter.drawPoint(canvas.Place(last, valueAxis));
        start = end;
    }
}

void DrawBars(QPainter& painter, const Canvas& canvas, const Plot::Channel& channel, const Plot::Axis& valueAxis)
{
    QColor fill(channel.colour);
    fill.setAlpha(60);
    painter.setBrush(fill);
    for (std::size_t index = 1; index < channel.points.size(); index += 2) {
        const QPointF from = channel.points[index - 1];
        const QPointF to = channel.points[index];
        painter.drawRect(QRectF(canvas.Place({from.x(), 0}, valueAxis), canvas.Place(to, valueAxis)));
    }
}

/// Returns where the next entry begins.
int DrawLegendEntry(QPainter& painter, int x, const Plot::Channel& channel)
{
    constexpr int lineWidth = 28, gap = 5, entryGap = 23, middle = 16;
    QPen pen = GetPen(channel);
    if (channel.style == Plot::Style::Bars)
        pen.setWidth(2);
    painter.setPen(pen);
    painter.drawLine(x, middle, x + lineWidth, middle);
    painter.setPen(QColor(Colour::Ink));
    const int textLeft = x + lineWidth + gap;
    const int textWidth = painter.fontMetrics().horizontalAdvance(channel.title);
    painter.drawText(QRect(textLeft, middle - 10, textWidth + 1, 20), Qt::AlignVCenter, channel.title);
    return textLeft + textWidth + entryGap;
}

void DrawXAxis(QPainter& painter, const Canvas& canvas, const Plot::Axis& axis, bool showsTime)
{
    const QRect& area = canvas.GetArea();
    const double leastDistance = axis.span * (showsTime ? 70 : 45) / area.width();
    const auto ticks = showsTime ? FindTimeTicks(axis.minimum, axis.span, leastDistance)
                                 : FindTicks(axis.minimum, axis.span, leastDistance);
    painter.setPen(QColor(axis.colour));
    for (const PlotTick& tick : ticks) {
        const int x = qRound(canvas.GetX(tick.value));
        painter.fillRect(x, area.top(), 1, area.height(), QColor(grid));
        // Leave out labels that would run into those of the value axis.
        constexpr int overhang = 12;
        if (x - painter.fontMetrics().horizontalAdvance(tick.label) / 2 >= area.left() - overhang)
            painter.drawText(QRect(x - 50, area.bottom() + 3, 100, 16), Qt::AlignCenter, tick.label);
    }
    painter.fillRect(area.left(), area.bottom() + 1, area.width() + 1, 1, QColor(axisLine));
    painter.drawText(QRect(area.left(), area.bottom() + 17, area.width(), 16), Qt::AlignCenter, axis.title);
}

void DrawValueAxis(QPainter& painter, const Canvas& canvas, const Plot::Axis& axis, Qt::Alignment side)
{
    const QRect& area = canvas.GetArea();
    const bool isLeft = side == Qt::AlignLeft;
    const int lineLeft = isLeft ? area.left() : area.right() + 1;
    painter.setPen(QColor(axis.colour));
    for (const PlotTick& tick : FindTicks(axis.minimum, axis.span, axis.span * 26 / area.height())) {
        const int y = qRound(canvas.GetY(tick.value, axis));
        if (isLeft && y <= area.bottom()) // below is the x axis
            painter.fillRect(area.left(), y, area.width(), 1, QColor(grid));
        const QRect label(isLeft ? lineLeft - 46 : lineLeft + 6, y - 8, 40, 16);
        painter.drawText(label, (isLeft ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter, tick.label);
    }
    painter.fillRect(lineLeft, area.top(), 1, area.height() + 1, QColor(axisLine));
    const QRect title(8, 6, canvas.GetWidth() - 16, 20);
    painter.drawText(title, side | Qt::AlignVCenter, axis.title);
}

} // namespace

Plot::Plot(QWidget* parent) : QWidget(parent)
{
    resize(standardSize);
}

std::size_t Plot::AddChannel(Channel channel)
{
    m_channels.push_back(std::move(channel));
    update();
    return m_channels.size() - 1;
}

void Plot::SetValueAxis(std::size_t channel, Axis axis)
{
    m_channels.at(channel).valueAxis = std::move(axis);
    update();
}

void Plot::SetValueRange(std::size_t channel, double minimum, double span)
{
    Axis& axis = m_channels.at(channel).valueAxis;
    axis.minimum = minimum;
    axis.span = span;
    update();
}

void Plot::SetXAxis(Axis axis)
{
    m_xAxis = std::move(axis);
    m_showsTime = false;
    update();
}

void Plot::ShowTime(std::chrono::seconds span)
{
    m_xAxis.minimum = Now();
    m_xAxis.span = static_cast<double>(span.count());
    m_showsTime = true;
    update();
}

void Plot::Append(std::size_t channel, QPointF point)
{
    Channel& receiver = m_channels.at(channel);
    if (!std::isfinite(point.x()) || !std::isfinite(point.y()))
        return EndLines();
    receiver.points.push_back(point);
    if (m_followsTime && !m_isHeld)
        Follow(point.x());
    update();
}

void Plot::AppendNow(std::size_t channel, double value)
{
    Append(channel, {Now(), value});
}

void Plot::EndLines()
{
    for (Channel& channel : m_channels) {
        const std::size_t next = channel.points.size();
        if (next > 0 && (channel.gaps.empty() || channel.gaps.back() != next))
            channel.gaps.push_back(next);
    }
    update();
}

bool Plot::HasLine() const
{
    return std::ranges::any_of(m_channels, [](const Channel& channel) {
        // Each line has one point more than it has parts.
        const std::size_t count = channel.points.size();
        const bool isLastEnded = !channel.gaps.empty() && channel.gaps.back() == count;
        return count > channel.gaps.size() + (isLastEnded ? 0 : 1);
    });
}

bool Plot::IsBlank() const
{
    return std::ranges::all_of(
        m_channels, [](const Channel& channel) { return channel.points.size() < 2 && channel.gaps.empty(); });
}

void Plot::Clear()
{
    for (Channel& channel : m_channels) {
        channel.points.clear();
        channel.gaps.clear();
    }
    update();
}

void Plot::Follow(double x)
{
    m_xAxis.minimum = std::max(m_xAxis.minimum, x - m_xAxis.span);
}

void Plot::Hold(bool holds)
{
    m_isHeld = holds;
    if (!holds)
        Follow(Now());
    update();
}

void Plot::Zoom(double factor)
{
    const double span = std::clamp(m_xAxis.span * factor, shortestTime, longestTime);
    const double now = Now();
    const bool showsNow = m_xAxis.minimum <= now && now <= m_xAxis.GetMaximum();
    const double fixed = showsNow ? now : m_xAxis.minimum + m_xAxis.span / 2;
    m_xAxis.minimum = fixed - (fixed - m_xAxis.minimum) * span / m_xAxis.span;
    m_xAxis.span = span;
    update();
}

void Plot::ShowAll()
{
    QRectF all;
    for (const Channel& channel : m_channels) {
        if (channel.points.empty())
            continue;
        const QPolygonF line(QList<QPointF>(channel.points.begin(), channel.points.end()));
        const QRectF bounds = line.boundingRect();
        all = all.isNull() ? bounds : all.united(bounds);
    }
    if (all.isNull())
        return;
    m_xAxis.minimum = all.left();
    m_xAxis.span = std::max(all.width(), shortestTime);
    update();
}

void Plot::ShowOptions(bool areEnabled, const std::array<QString, 4>& names)
{
    static constexpr OptionButton::Sign signs[] = {DrawHold, DrawZoomIn, DrawZoomOut, DrawShowAll};
    if (m_options.empty()) {
        for (const OptionButton::Sign sign : signs)
            m_options.push_back(new OptionButton(sign, this));
        m_options[0]->setCheckable(true);
        connect(m_options[0], &QAbstractButton::toggled, this, [this](bool isChecked) { Hold(isChecked); });
        connect(m_options[1], &QAbstractButton::clicked, this, [this] { Zoom(0.5); });
        connect(m_options[2], &QAbstractButton::clicked, this, [this] { Zoom(2); });
        connect(m_options[3], &QAbstractButton::clicked, this, [this] { ShowAll(); });
        PlaceOptions();
    }
    for (std::size_t index = 0; index < names.size(); ++index) {
        m_options[index]->setEnabled(areEnabled);
        m_options[index]->setAccessibleName(names[index]);
        SetToolTip(*m_options[index], FromQt(names[index]));
    }
}

void Plot::PlaceOptions()
{
    int left = width() - optionMargin - static_cast<int>(m_options.size()) * optionSize;
    for (QAbstractButton* const option : m_options) {
        option->move(left, 3);
        option->setVisible(true);
        left += optionSize;
    }
}

void Plot::resizeEvent(QResizeEvent*)
{
    PlaceOptions();
}

void Plot::SaveImage(const std::filesystem::path& file) const
{
    constexpr int sharpness = 3; // This gives 300 dots per inch.
    QImage image(standardSize * sharpness, QImage::Format_RGB32);
    image.setDevicePixelRatio(sharpness);
    QPainter painter(&image);
    Draw(painter, standardSize);
    painter.end();
    QBuffer content;
    image.save(&content, "PNG");
    WriteFileAtomically(file, content.data().toStdString());
}

void Plot::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    Draw(painter, size());
}

void Plot::Draw(QPainter& painter, QSize size) const
{
    const QRect frame({}, size);
    painter.fillRect(frame, QColor(Colour::Line));
    painter.fillRect(frame.adjusted(1, 1, -1, -1), QColor(Colour::Field));
    painter.setFont(ControlFont(Font::Plain, textPixels));

    // A damaged file may contain such axes.
    if (!IsUsable(m_xAxis) || !std::ranges::all_of(m_channels, IsUsable, &Channel::valueAxis))
        return;
    const Axis xAxis = m_showsTime ? m_xAxis : FitXAxis(m_xAxis, m_channels);
    const std::vector<Axis> valueAxes = FitValueAxes(m_channels, xAxis);
    const bool hasRightAxis = valueAxes.size() > 1;
    const Canvas canvas(size, hasRightAxis, xAxis);

    DrawXAxis(painter, canvas, xAxis, m_showsTime);
    if (!valueAxes.empty())
        DrawValueAxis(painter, canvas, valueAxes[0], Qt::AlignLeft);
    if (hasRightAxis)
        DrawValueAxis(painter, canvas, valueAxes[1], Qt::AlignRight);

    int legendLeft = 97;
    for (const Channel& channel : m_channels)
        legendLeft = DrawLegendEntry(painter, legendLeft, channel);

    // A line along the end of an axis keeps its full width.
    painter.setClipRect(canvas.GetArea().adjusted(0, -2, 1, 2));
    painter.setRenderHint(QPainter::Antialiasing);
    for (std::size_t index = 0; index < m_channels.size(); ++index) {
        const Channel& channel = m_channels[index];
        painter.setPen(GetPen(channel));
        if (channel.style == Style::Bars) {
            DrawBars(painter, canvas, channel, valueAxes[index]);
        } else {
            DrawLine(painter, canvas, channel, valueAxes[index]);
            DrawDots(painter, canvas, channel, valueAxes[index]);
        }
    }
}
