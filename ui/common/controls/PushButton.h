#pragma once

#include <QKeyEvent>
#include <QPushButton>

/// A button that Enter clicks too, on release, and that never acts for a dialog around it.
class PushButton : public QPushButton
{
public:
    explicit PushButton(QWidget* parent) : QPushButton(parent) { setAutoDefault(false); }

    /// A text that isn't written as a mnemonic.
    void SetPlainText(QString text) { setText(text.replace(QLatin1String("&"), QLatin1String("&&"))); }

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (!IsEnter(*event))
            return QPushButton::keyPressEvent(event);
        if (!event->isAutoRepeat())
            setDown(true);
    }

    void keyReleaseEvent(QKeyEvent* event) override
    {
        if (!IsEnter(*event))
            return QPushButton::keyReleaseEvent(event);
        if (event->isAutoRepeat() || !isDown())
            return;
        setDown(false);
        click();
    }

    void focusOutEvent(QFocusEvent* event) override
    {
        setDown(false);
        QPushButton::focusOutEvent(event);
    }

private:
    static bool IsEnter(const QKeyEvent& event)
    {
        return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    }
};
