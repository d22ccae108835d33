#include "platform/window/ChoiceList.h"

#include "platform/window/EntryEnd.h"

#include <QAbstractItemView>
#include <QPainter>
#include <utility>

ChoiceList::ChoiceList(QWidget* parent) : QComboBox(parent)
{
    TakeWheelOnlyWithFocus(*this);
}

void ChoiceList::OnChosen(std::function<void()> handler)
{
    connect(this, &QComboBox::activated, this, [handler = std::move(handler)] { handler(); });
}

void ChoiceList::SetReadOnly(bool isReadOnly)
{
    m_isReadOnly = isReadOnly;
    update();
}

void ChoiceList::showPopup()
{
    view()->setPalette(parentWidget()->palette()); // the list is a window of its own, and inherits none
    m_isOpen = true;
    QComboBox::showPopup();
}

void ChoiceList::hidePopup()
{
    QComboBox::hidePopup();
    // Qt hides the list before it selects the clicked entry.
    if (std::exchange(m_isOpen, false) && m_onClosed)
        QMetaObject::invokeMethod(this, m_onClosed, Qt::QueuedConnection);
}

void ChoiceList::paintEvent(QPaintEvent* event)
{
    if (isEnabled() && !m_isReadOnly)
        return QComboBox::paintEvent(event);
    constexpr int textMargin = 3;
    const QRect room = rect().adjusted(textMargin, 0, -textMargin, 0);
    QPainter painter(this);
    painter.setPen(palette().color(QPalette::Active, QPalette::ButtonText));
    painter.drawText(room, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine,
                     fontMetrics().elidedText(currentText(), Qt::ElideRight, room.width()));
    if (hasFocus()) {
        painter.setPen(palette().color(QPalette::Highlight));
        painter.drawRect(rect().adjusted(0, 0, -1, -1));
    }
}
