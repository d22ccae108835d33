#pragma once

#include "platform/window/FieldInput.h"

#include <QKeyEvent>
#include <QPushButton>

/// A button that also reacts to Enter, on release. It is never the default button of a dialog.
class PushButton : public QPushButton
{
public:
    explicit PushButton(QWidget* parent) : QPushButton(parent) { setAutoDefault(false); }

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
};
