#include "platform/window/ChoiceList.h"

#include <QAbstractItemView>
#include <QWheelEvent>
#include <utility>

ChoiceList::ChoiceList(QWidget* parent) : QComboBox(parent)
{
    setFocusPolicy(Qt::StrongFocus); // the wheel alone doesn't give it the focus
}

void ChoiceList::OnChosen(std::function<void()> handler)
{
    connect(this, &QComboBox::activated, this, [handler = std::move(handler)] { handler(); });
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
    // Qt hides the list first, and then takes the entry that was clicked.
    if (std::exchange(m_isOpen, false) && m_onClosed)
        QMetaObject::invokeMethod(this, m_onClosed, Qt::QueuedConnection);
}

void ChoiceList::wheelEvent(QWheelEvent* event)
{
    // Else a page that is scrolled would change the device under the pointer.
    if (hasFocus())
        QComboBox::wheelEvent(event);
    else
        event->ignore();
}
