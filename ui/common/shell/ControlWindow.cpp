#include "ui/common/shell/ControlWindow.h"

#include "platform/window/Look.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/IdentificationArea.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QKeyEvent>
#include <QScrollArea>
#include <QSplitter>
#include <QStackedWidget>
#include <QVBoxLayout>

namespace {

bool IsTabStop(const QWidget& widget, const QWidget& window)
{
    return widget.isVisibleTo(&window) && widget.isEnabled() && !widget.focusProxy() &&
           (widget.focusPolicy() & Qt::TabFocus) == Qt::TabFocus;
}

} // namespace

CControlWindow::CControlWindow(CUIController& controller, std::function<void()> onDeleted, QWidget* parent)
    : QWidget(parent), m_controller(controller), m_onDeleted(std::move(onDeleted))
{
    ApplyLook(*this);
    // A click outside the fields, even on a disabled button, takes the focus and so enters the typed text.
    setFocusPolicy(Qt::ClickFocus);
    m_areas.identification = new CIdentificationArea(controller, this);
    m_areas.toolbar = new CToolbarArea(controller, this);
    m_areas.splitter = new QSplitter(this);
    m_areas.navigation = new CNavigationArea(controller, m_areas.splitter);
    m_areas.views = new QStackedWidget(m_areas.splitter);
    m_areas.views->addWidget(new QWidget);
    m_areas.action = new CActionArea(controller, this);
    m_areas.status = new CStatusArea(controller, this);
    m_areas.splitter->setChildrenCollapsible(false);
    m_areas.splitter->setOpaqueResize(false);

    auto* const layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(m_areas.identification);
    layout->addWidget(m_areas.toolbar);
    layout->addWidget(m_areas.splitter, 1);
    layout->addWidget(m_areas.action);
    layout->addWidget(m_areas.status);
    m_controller.SetAreas(m_areas);
}

CControlWindow::~CControlWindow()
{
    m_onDeleted();
}

QWidgetList CControlWindow::FindTabStops() const
{
    QWidgetList tabStops;
    const QWidget* const areas[] = {m_areas.navigation, m_areas.views, m_areas.action, m_areas.identification};
    for (const QWidget* area : areas) {
        for (QWidget* widget : area->findChildren<QWidget*>()) {
            if (IsTabStop(*widget, *this))
                tabStops.push_back(widget);
        }
    }
    return tabStops;
}

bool CControlWindow::focusNextPrevChild(bool next)
{
    if (isVisible())
        return MoveFocus(next);
    // Qt also calls this when the tool hides the window. The hidden field must not get the user's keys, but he must
    // find it again. So the focus goes to the tool, and to no other field.
    window()->setFocus();
    return true;
}

bool CControlWindow::MoveFocus(bool next)
{
    const QWidgetList tabStops = FindTabStops();
    if (tabStops.empty()) { // as while a method works
        CApplicationViewBase* const page = m_controller.GetActiveView();
        if (page)
            page->setFocus();
        return page;
    }
    const qsizetype current = tabStops.indexOf(focusWidget());
    const qsizetype count = tabStops.size();
    const qsizetype target = current == -1 ? (next ? 0 : count - 1) : (current + (next ? 1 : count - 1)) % count;
    QWidget* const widget = tabStops[target];
    widget->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);

    for (QWidget* parent = widget->parentWidget(); parent != this; parent = parent->parentWidget()) {
        if (auto* const page = dynamic_cast<QScrollArea*>(parent))
            page->ensureWidgetVisible(widget);
    }
    return true;
}

void CControlWindow::showEvent(QShowEvent* event)
{
    // The user returns to the field that he has left, even if nothing has had the focus since. If the field is gone, Qt
    // would give him the next one, or a hidden one. It may be a button, and his next key would press it.
    QWidget* field = focusWidget();
    const bool isGone = !field || !IsTabStop(*field, *this);
    if (isGone)
        field = m_controller.GetActiveView();
    if (field && (isGone || !window()->focusWidget()))
        field->setFocus();
    QWidget::showEvent(event);
}

void CControlWindow::focusInEvent(QFocusEvent* event)
{
    if (event->reason() == Qt::OtherFocusReason)
        FocusFirst();
}

void CControlWindow::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_F1)
        m_controller.ShowHelpOfActiveView();
    else
        QWidget::keyPressEvent(event);
}
