#include "ui/common/shell/Strip.h"

#include "platform/window/Look.h"

#include <QPainter>

CStrip::CStrip(QWidget* parent, int height) : QWidget(parent)
{
    setFixedHeight(height);
}

void CStrip::paintEvent(QPaintEvent*)
{
    QPainter(this).fillRect(0, 0, width(), 1, QColor(Colour::Line));
}
