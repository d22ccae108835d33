#pragma once

#include "ui/common/shell/UIController.h"

#include <QWidget>
#include <functional>

/// The window of a user interface with all its areas.
class CControlWindow : public QWidget
{
public:
    /// Passes the areas to the controller. `onDeleted` is called when the frame deletes the window, while the widgets
    /// still exist.
    CControlWindow(CUIController& controller, std::function<void()> onDeleted, QWidget* parent);
    ~CControlWindow() override;

    /// Works even before the window is shown.
    void FocusFirst() { MoveFocus(nullptr, true); }

protected:
    /// Moves the focus through the areas in turn. It never leaves the window.
    bool focusNextPrevChild(bool next) override;
    void keyPressEvent(QKeyEvent* event) override;
    void showEvent(QShowEvent* event) override;
    /// When the frame gives the window the focus, the first field gets it.
    void focusInEvent(QFocusEvent* event) override;

private:
    QWidgetList FindTabStops() const;
    bool MoveFocus(const QWidget* from, bool next);

    CUIController& m_controller;
    const std::function<void()> m_onDeleted;
    CUIController::Areas m_areas;
};
