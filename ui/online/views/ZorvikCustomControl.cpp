/*
 * Stacks a caption above one content widget and sizes the control around both, once a derived
 * class passes its widget to SetContent.
 */
#include "ui/online/views/ZorvikCustomControl.h"

#include "platform/window/QtText.h"

#include <QLabel>

namespace Online {

namespace {

constexpr int captionTop = 5;
constexpr int captionHeight = 20;
constexpr int bottomMargin = 5;

} // namespace

CZorvikCustomControl::CZorvikCustomControl(std::int32_t controlId, std::u16string_view label, IApplicationView& view,
                                           IUIController* controller)
    : CFdtControlBase(ControlDescription::WithId(controlId), view, controller), m_caption(new QLabel(ToQt(label), this))
{
}

// For a content of 520 by 450, the caption starts at 5, the content at 25, and the control becomes
// 520 by 480.
void CZorvikCustomControl::SetContent(QWidget& content, QSize size)
{
    constexpr int contentTop = captionTop + captionHeight;
    m_caption->setGeometry(0, captionTop, size.width(), captionHeight);
    content.setGeometry(QRect(QPoint(0, contentTop), size));
    resize(size.width(), contentTop + size.height() + bottomMargin);
}

} // namespace Online
