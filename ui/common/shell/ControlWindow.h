#pragma once

#include "ui/common/shell/Controller.h"

#include <QWidget>
#include <functional>

/// The window of a user interface with all its areas.
class CControlWindow : public QWidget
{
public:
    /// Hands the areas to the controller. The function is called when the frame deletes the window, while all inside is
    /// still there.
    CControlWindow(CUIController& controller, std::function<void()> onDeleted, QWidget* parent);
    ~CControlWindow() override;

    /// Call it before the window is shown, or later.
    void FocusFirst() { focusNextPrevChild(true); }

protected:
    /// Goes round through the areas from the top left to the bottom, and never out of the window.
    bool focusNextPrevChild(bool next) override;
    void keyPressEvent(QKeyEvent* event) override;
    /// What the frame gives the focus to is for the first field.
    void focusInEvent(QFocusEvent* event) override;

private:
    QWidgetList FindTabStops() const;

    CUIController& m_controller;
    const std::function<void()> m_onDeleted;
    CUIController::Areas m_areas;
};
