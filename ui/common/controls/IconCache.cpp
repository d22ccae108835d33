#include "ui/common/controls/IconCache.h"

#include "platform/window/Look.h"

#include <QIconEngine>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <iterator>

namespace {

constexpr QRgb white = 0xffffffff;
// The colours of device states according to NE 107.
constexpr QRgb failure = 0xffc8102e, functionCheck = 0xfff08a24, outOfRange = 0xffffd100, maintenance = 0xff0067b1;
constexpr QRgb healthy = 0xff2e7d32;

// All icons are drawn on 16 x 16 units.

void SetLine(QPainter& painter, QRgb colour, qreal width = 1.4)
{
    painter.setPen(QPen(QColor(colour), width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(Qt::NoBrush);
}

void SetFill(QPainter& painter, QRgb colour)
{
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(colour));
}

void DrawLines(QPainter& painter, std::initializer_list<QPointF> points)
{
    painter.drawPolyline(std::data(points), static_cast<int>(points.size()));
}

void DrawArea(QPainter& painter, std::initializer_list<QPointF> points)
{
    painter.drawPolygon(std::data(points), static_cast<int>(points.size()));
}

/// The two ends of a connection.
void DrawPlugs(QPainter& painter, QRgb colour)
{
    SetFill(painter, colour);
    painter.drawRoundedRect(QRectF(0.5, 5, 5, 6), 1.5, 1.5);
    painter.drawRoundedRect(QRectF(10.5, 5, 5, 6), 1.5, 1.5);
}

void DrawConnected(QPainter& painter)
{
    DrawPlugs(painter, Colour::Ink);
    painter.drawRect(QRectF(5, 7.2, 6, 1.6));
}

void DrawDisconnected(QPainter& painter)
{
    DrawPlugs(painter, Colour::Quiet);
}

void DrawConnecting(QPainter& painter)
{
    SetFill(painter, Colour::Accent);
    DrawArea(painter, {{1, 4}, {7, 8}, {1, 12}});
    DrawArea(painter, {{15, 4}, {9, 8}, {15, 12}});
}

void DrawDisconnecting(QPainter& painter)
{
    SetFill(painter, Colour::Quiet);
    DrawArea(painter, {{7, 4}, {1, 8}, {7, 12}});
    DrawArea(painter, {{9, 4}, {15, 8}, {9, 12}});
}

void DrawDisturbed(QPainter& painter)
{
    DrawPlugs(painter, Colour::Ink);
    SetLine(painter, Colour::Wrong, 1.8);
    DrawLines(painter, {{5.8, 3.5}, {10.2, 12.5}});
    DrawLines(painter, {{10.2, 3.5}, {5.8, 12.5}});
}

void DrawStandBy(QPainter& painter)
{
    SetLine(painter, Colour::Quiet, 1.6);
    painter.drawArc(QRectF(2.5, 3, 11, 11), 130 * 16, 280 * 16);
    DrawLines(painter, {{8, 1.5}, {8, 7}});
}

void DrawDataSet(QPainter& painter)
{
    SetLine(painter, Colour::Quiet, 1.3);
    painter.drawEllipse(QRectF(3, 1.7, 10, 4));
    DrawLines(painter, {{3, 3.7}, {3, 12.3}});
    DrawLines(painter, {{13, 3.7}, {13, 12.3}});
    painter.drawArc(QRectF(3, 6, 10, 4), 180 * 16, 180 * 16);
    painter.drawArc(QRectF(3, 10.3, 10, 4), 180 * 16, 180 * 16);
}

void DrawDevice(QPainter& painter)
{
    SetLine(painter, Colour::Quiet, 1.3);
    painter.drawRoundedRect(QRectF(2.5, 1.7, 11, 8.6), 1.5, 1.5);
    DrawLines(painter, {{5.5, 7.5}, {7.5, 5}, {10.5, 4.5}});
    DrawLines(painter, {{8, 10.5}, {8, 14}});
    DrawLines(painter, {{4.5, 14}, {11.5, 14}});
}

/// Marks an icon as locked, in its corner.
void DrawLock(QPainter& painter)
{
    SetFill(painter, Colour::Page);
    painter.drawRect(QRectF(7.5, 6.5, 8.5, 9.5));
    SetLine(painter, Colour::Ink, 1.3);
    painter.drawArc(QRectF(10, 7.5, 4, 5), 0, 180 * 16);
    SetFill(painter, Colour::Ink);
    painter.drawRoundedRect(QRectF(8.5, 10, 7, 5.5), 1, 1);
}

void DrawBothSources(QPainter& painter)
{
    painter.save();
    painter.scale(0.6, 0.6);
    DrawDataSet(painter);
    painter.translate(10.6, 10.6);
    DrawDevice(painter);
    painter.restore();
}

void DrawBothSourcesLocked(QPainter& painter)
{
    DrawBothSources(painter);
    painter.translate(4, -4);
    painter.scale(0.75, 0.75);
    DrawLock(painter);
}

template <void (*draw)(QPainter&)>
void DrawLocked(QPainter& painter)
{
    draw(painter);
    DrawLock(painter);
}

/// Draws an arrow to the right above one to the left.
void DrawExchange(QPainter& painter)
{
    SetLine(painter, Colour::Faint, 1.2);
    DrawLines(painter, {{2.5, 5.5}, {13, 5.5}, {10.5, 3}});
    DrawLines(painter, {{13.5, 10.5}, {3, 10.5}, {5.5, 13}});
}

void DrawExchangeBack(QPainter& painter)
{
    painter.translate(16, 0);
    painter.scale(-1, 1);
    DrawExchange(painter);
}

void DrawTree(QPainter& painter)
{
    SetLine(painter, Colour::Quiet, 1.2);
    DrawLines(painter, {{4, 5}, {4, 12.5}, {8, 12.5}});
    DrawLines(painter, {{4, 8}, {8, 8}});
    SetFill(painter, Colour::Ink);
    painter.drawRect(QRectF(2, 2, 5, 3));
    painter.drawRect(QRectF(8, 6.5, 6, 3));
    painter.drawRect(QRectF(8, 11, 6, 3));
}

void DrawNotAvailable(QPainter& painter)
{
    SetLine(painter, Colour::Quiet, 1.5);
    painter.drawEllipse(QRectF(2.5, 2.5, 11, 11));
    DrawLines(painter, {{4.2, 11.8}, {11.8, 4.2}});
}

void DrawWrong(QPainter& painter)
{
    SetFill(painter, Colour::Wrong);
    painter.drawRoundedRect(QRectF(1.5, 1.5, 13, 13), 3, 3);
    SetFill(painter, white);
    painter.drawRoundedRect(QRectF(7, 4, 2, 5.2), 0.8, 0.8);
    painter.drawEllipse(QRectF(6.9, 10.2, 2.2, 2.2));
}

void DrawChanged(QPainter& painter)
{
    SetFill(painter, Colour::Accent);
    DrawArea(painter, {{1.8, 14.2}, {2.9, 10.6}, {5.4, 13.1}});
    DrawArea(painter, {{3.6, 9.9}, {10, 3.5}, {12.5, 6}, {6.1, 12.4}});
    DrawArea(painter, {{10.8, 2.7}, {12.2, 1.3}, {14.7, 3.8}, {13.3, 5.2}});
}

void DrawDifferent(QPainter& painter)
{
    SetLine(painter, Colour::Accent, 1.8);
    DrawLines(painter, {{2.5, 6}, {13.5, 6}});
    DrawLines(painter, {{2.5, 10}, {13.5, 10}});
    DrawLines(painter, {{10.5, 2.5}, {5.5, 13.5}});
}

void DrawPrinter(QPainter& painter)
{
    SetLine(painter, Colour::Ink, 1.3);
    DrawLines(painter, {{4.5, 5}, {4.5, 1.8}, {11.5, 1.8}, {11.5, 5}});
    DrawLines(painter, {{4, 11}, {1.8, 11}, {1.8, 5.2}, {14.2, 5.2}, {14.2, 11}, {12, 11}});
    painter.drawRect(QRectF(4.5, 8.8, 7, 5.4));
}

void DrawDirectMode(QPainter& painter)
{
    SetLine(painter, Colour::Ink, 1.8);
    DrawLines(painter, {{1.5, 8}, {11, 8}});
    DrawLines(painter, {{7.5, 4.5}, {11, 8}, {7.5, 11.5}});
    DrawLines(painter, {{14, 2.5}, {14, 13.5}});
}

void DrawFailure(QPainter& painter)
{
    SetFill(painter, failure);
    painter.drawEllipse(QRectF(1, 1, 14, 14));
    SetLine(painter, white, 2);
    DrawLines(painter, {{5.2, 5.2}, {10.8, 10.8}});
    DrawLines(painter, {{10.8, 5.2}, {5.2, 10.8}});
}

void DrawFunctionCheck(QPainter& painter)
{
    SetFill(painter, functionCheck);
    DrawArea(painter, {{0.5, 1.5}, {15.5, 1.5}, {8, 15}});
    SetLine(painter, Colour::Ink, 1.8);
    DrawLines(painter, {{8, 6}, {8, 11}});
    painter.drawArc(QRectF(6, 2.6, 4, 4), 150 * 16, 240 * 16);
}

void DrawOutOfRange(QPainter& painter)
{
    SetFill(painter, outOfRange);
    DrawArea(painter, {{0.5, 14.5}, {15.5, 14.5}, {8, 1}});
    SetLine(painter, Colour::Ink, 1.5);
    painter.drawArc(QRectF(6.2, 5.6, 3.6, 3.6), -90 * 16, 250 * 16);
    DrawLines(painter, {{8, 9.2}, {8, 10.2}});
    SetFill(painter, Colour::Ink);
    painter.drawEllipse(QRectF(7.1, 11.4, 1.8, 1.8));
}

void DrawMaintenance(QPainter& painter)
{
    SetFill(painter, maintenance);
    painter.drawRoundedRect(QRectF(1, 1, 14, 14), 2, 2);
    QPainterPath drop({8, 3});
    drop.cubicTo({9, 5.5}, {11.3, 7.5}, {11.3, 9.8});
    drop.cubicTo({11.3, 14}, {4.7, 14}, {4.7, 9.8});
    drop.cubicTo({4.7, 7.5}, {7, 5.5}, {8, 3});
    SetFill(painter, white);
    painter.drawPath(drop);
}

void DrawHealthy(QPainter& painter)
{
    SetLine(painter, healthy, 2.2);
    DrawLines(painter, {{3, 8.5}, {6.5, 12}, {13, 4.5}});
}

void DrawNoDiagnosis(QPainter& painter)
{
    SetLine(painter, Colour::Quiet, 1.5);
    painter.drawEllipse(QRectF(2.5, 2.5, 11, 11));
    DrawLines(painter, {{5.5, 8}, {10.5, 8}});
}

void DrawHelp(QPainter& painter)
{
    SetFill(painter, Colour::Accent);
    painter.drawEllipse(QRectF(1.5, 1.5, 13, 13));
    SetLine(painter, white, 1.5);
    painter.drawArc(QRectF(5.8, 4, 4.4, 4.4), -90 * 16, 250 * 16);
    DrawLines(painter, {{8, 8.4}, {8, 9.6}});
    SetFill(painter, white);
    painter.drawEllipse(QRectF(7.1, 10.8, 1.8, 1.8));
}

struct Drawing
{
    std::int32_t id;
    void (*draw)(QPainter&);
};

constexpr Drawing drawings[] = {
    {1, DrawDisturbed},
    {2, DrawDisconnected},
    {3, DrawDisconnecting},
    {4, DrawConnecting},
    {5, DrawConnected},
    {6, DrawDataSet},
    {7, DrawLocked<DrawDataSet>},
    {8, DrawDevice},
    {9, DrawLocked<DrawDevice>},
    {11, DrawMaintenance},
    {12, DrawFailure},
    {13, DrawFunctionCheck},
    {15, DrawDirectMode},
    {16, DrawExchange},
    {20, DrawTree},
    {29, DrawNotAvailable},
    {30, DrawWrong},
    {31, DrawChanged},
    // Blank: takes the place of an icon.
    {34, [](QPainter&) {}},
    {35, DrawOutOfRange},
    {36, DrawHealthy},
    {38, DrawStandBy},
    {39, DrawBothSources},
    {40, DrawBothSourcesLocked},
    {41, DrawDifferent},
    {42, DrawNoDiagnosis},
    {44, DrawExchangeBack},
    {45, DrawHelp},
    {202, DrawPrinter},
};

/// Draws an icon in any size.
class DrawnIcon : public QIconEngine
{
public:
    explicit DrawnIcon(void (*draw)(QPainter&)) : m_draw(draw) {}

    void paint(QPainter* painter, const QRect& area, QIcon::Mode mode, QIcon::State) override
    {
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->setOpacity(mode == QIcon::Disabled ? 0.4 : 1);
        painter->translate(area.topLeft());
        painter->scale(area.width() / 16.0, area.height() / 16.0);
        m_draw(*painter);
        painter->restore();
    }

    QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override
    {
        QPixmap picture(size);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        paint(&painter, {{0, 0}, size}, mode, state);
        return picture;
    }

    QIconEngine* clone() const override { return new DrawnIcon(*this); }

private:
    void (*m_draw)(QPainter&);
};

} // namespace

QIcon GetCachedIcon(std::int32_t id)
{
    const auto found = std::ranges::find(drawings, id, &Drawing::id);
    return found == std::end(drawings) ? QIcon() : QIcon(new DrawnIcon(found->draw));
}

QIcon GetStateIcon(DataState state)
{
    switch (state) {
    case DataState::Refreshing:
        return GetCachedIcon(16);
    case DataState::InstanceDataSet:
        return GetCachedIcon(6);
    case DataState::Modified:
        return GetCachedIcon(31);
    case DataState::SemanticError:
        return GetCachedIcon(30);
    case DataState::NotAvailable:
        return GetCachedIcon(29);
    default:
        return GetCachedIcon(34);
    }
}
