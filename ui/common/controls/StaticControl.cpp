#include "ui/common/controls/StaticControl.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"

#include <QPainter>

namespace {

ControlDescription WithLabelAsTag(ControlDescription description)
{
    description.tag = description.label;
    return description;
}

} // namespace

CFdtStaticControl::CFdtStaticControl(const ControlDescription& description, IApplicationView& view,
                                     IUIController* controller)
    : CFdtControlBase(WithLabelAsTag(description), view, controller), m_text(description.label)
{
    resize(400, 20);
}

void CFdtStaticControl::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    QLinearGradient bar(0, 0, width(), 0);
    bar.setColorAt(0, QColor(32, 151, 64));
    bar.setColorAt(1, QColor(140, 200, 90));
    painter.fillRect(rect(), bar);
    painter.setFont(ControlFont(Font::Bold));
    painter.setPen(Qt::white);
    painter.drawText(rect().adjusted(10, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine, ToQt(m_text));
}
