#include "platform/window/Indicators.h"

#include "platform/window/Look.h"

#include <QPainter>

Gauge::Gauge(QWidget* parent) : QWidget(parent)
{
    resize(150, 24);
}

void Gauge::SetValue(double value, int decimals)
{
    SetText(QString::number(value, 'f', decimals));
}

void Gauge::SetText(const QString& text)
{
    if (m_text == text)
        return;
    m_text = text;
    update();
}

void Gauge::SetCurrent(bool isCurrent)
{
    if (m_isCurrent == isCurrent)
        return;
    m_isCurrent = isCurrent;
    update();
}

void Gauge::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), QColor(Colour::Plate));
    painter.setFont(ControlFont(Font::Bold, 16));
    painter.setPen(QColor(m_isCurrent ? Colour::Ink : Colour::Quiet));
    painter.drawText(rect().adjusted(4, 0, -4, 0), Qt::AlignRight | Qt::AlignVCenter, m_text);
}

Led::Led(QWidget* parent) : QWidget(parent)
{
    resize(20, 20);
}

void Led::SetColour(QRgb colour)
{
    m_colour = colour;
    update();
}

void Led::SetOn(bool isOn)
{
    m_isOn = isOn;
    update();
}

void Led::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QPointF centre = QRectF(rect()).center();
    if (m_isOn) {
        painter.setPen(QPen(QColor(Colour::Ink), 1.5));
        painter.setBrush(QColor(m_colour));
        painter.drawEllipse(centre, 7.25, 7.25);
    } else {
        painter.setPen(QPen(QColor(Colour::Faint), 1.25));
        painter.drawEllipse(centre, 5.5, 5.5);
    }
}
