#include "platform/window/FieldInput.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenuBar>
#include <QWidget>
#include <utility>

namespace {

class InputEndFilter : public QObject
{
public:
    InputEndFilter(QWidget& field, std::function<void()> handler) : QObject(&field), m_handler(std::move(handler))
    {
        field.installEventFilter(this);
    }

    bool eventFilter(QObject*, QEvent* event) override
    {
        switch (event->type()) {
        case QEvent::KeyPress:
            if (!IsEnter(static_cast<const QKeyEvent&>(*event)))
                return false;
            m_isEnterDown = true;
            return true;
        case QEvent::KeyRelease:
            if (!IsEnter(static_cast<const QKeyEvent&>(*event)))
                return false;
            // Ignore a key that was pressed elsewhere, for example in a message box.
            if (!static_cast<QKeyEvent*>(event)->isAutoRepeat() && std::exchange(m_isEnterDown, false))
                m_handler();
            return true;
        case QEvent::FocusOut:
            m_isEnterDown = false;
            if (!QApplication::activePopupWidget())
                m_handler();
            return false;
        default:
            return false;
        }
    }

private:
    const std::function<void()> m_handler;
    bool m_isEnterDown = false;
};

class WheelFilter : public QObject
{
public:
    explicit WheelFilter(QWidget& field) : QObject(&field) { field.installEventFilter(this); }

    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() != QEvent::Wheel)
            return false;
        event->ignore(); // the page takes it
        return true;
    }
};

} // namespace

bool IsEnter(const QKeyEvent& event)
{
    return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
}

void OnInputEnd(QWidget& field, std::function<void()> handler)
{
    new InputEndFilter(field, std::move(handler)); // the field owns it
}

bool IsLeftByUser(const QWidget& field)
{
    const QWidget* const next = QApplication::focusWidget();
    return field.isVisible() && next && next != &field && next->isVisible() && next->window() == field.window() &&
           !qobject_cast<const QMenuBar*>(next);
}

void LeaveWheelToPage(QWidget& field)
{
    field.setFocusPolicy(Qt::StrongFocus); // the wheel doesn't give it the focus
    new WheelFilter(field);                // the field owns it
}
