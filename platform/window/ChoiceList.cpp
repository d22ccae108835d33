#include "platform/window/ChoiceList.h"

#include "platform/window/FieldInput.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QPainter>
#include <QProxyStyle>
#include <QStyledItemDelegate>
#include <utility>

namespace {

/// By default, an open list has no limit and can fill the screen.
class LimitedListStyle : public QProxyStyle
{
public:
    LimitedListStyle() : QProxyStyle(QApplication::style()->name()) { setParent(qApp); }

    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* data) const override
    {
        return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, data);
    }
};

/// Leaves some room between the entries.
class EntryDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        return QStyledItemDelegate::sizeHint(option, index) + QSize(0, 5);
    }
};

} // namespace

ChoiceList::ChoiceList(QWidget* parent) : QComboBox(parent)
{
    LeaveWheelToPage(*this);
    static QStyle* const style = new LimitedListStyle; // the application owns it
    setStyle(style);
    setItemDelegate(new EntryDelegate(this));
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
    // Many entries are longer than the field.
    view()->setMinimumWidth(view()->sizeHintForColumn(0) + style()->pixelMetric(QStyle::PM_ScrollBarExtent));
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
