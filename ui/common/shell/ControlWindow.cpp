#include "ui/common/shell/ControlWindow.h"

#include "platform/window/Look.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/IdentificationArea.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QAbstractButton>
#include <QKeyEvent>
#include <QPointer>
#include <QScrollArea>
#include <QSplitter>
#include <QStackedWidget>
#include <QVBoxLayout>
#include <algorithm>
#include <iterator>

namespace {

bool IsTabStop(const QWidget& widget, const QWidget& window)
{
    return widget.isVisibleTo(&window) && widget.isEnabled() && !widget.focusProxy() &&
           (widget.focusPolicy() & Qt::TabFocus) == Qt::TabFocus;
}

/// Returns the next or previous one. When the page itself has the focus, its own first or last field comes next.
QWidget* FindNeighbour(const QWidgetList& tabStops, const QWidget* from, bool next)
{
    const qsizetype count = tabStops.size();
    if (const qsizetype current = tabStops.indexOf(from); current != -1)
        return tabStops[(current + (next ? 1 : count - 1)) % count];
    QWidgetList fields;
    std::ranges::copy_if(tabStops, std::back_inserter(fields),
                         [&](const QWidget* field) { return from && from->isAncestorOf(field); });
    const QWidgetList& choice = fields.empty() ? tabStops : fields;
    return next ? choice.front() : choice.back();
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
    // Qt also calls this when the tool hides the window. The hidden field must not get the user's keys, but he must
    // find it again. So the focus goes to the tool, and to no other field.
    if (!isVisible()) {
        window()->setFocus();
        return true;
    }
    // It does so, too, when the field is disabled. The next one may be a button, and the user's next key would press
    // it.
    const QPointer field(focusWidget());
    CApplicationViewBase* const page = m_controller.GetActiveView();
    if (field && !field->isEnabled() && page) {
        page->setFocus();
        return true;
    }
    const bool hasMoved = MoveFocus(field, next);
    // When he leaves the field, its text is entered, and that may enable the next button. If it has disabled that one,
    // the page has the focus, and keeps it: "Cancel" follows "OK".
    if (field && focusWidget() != page && m_controller.IsInUse())
        MoveFocus(field, next);
    return hasMoved;
}

bool CControlWindow::MoveFocus(const QWidget* from, bool next)
{
    const QWidgetList tabStops = FindTabStops();
    if (tabStops.empty()) { // as while a method works
        CApplicationViewBase* const page = m_controller.GetActiveView();
        if (page)
            page->setFocus();
        return page;
    }
    QWidget* const widget = FindNeighbour(tabStops, from, next);
    widget->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);

    for (QWidget* parent = widget->parentWidget(); parent != this; parent = parent->parentWidget()) {
        if (auto* const page = dynamic_cast<QScrollArea*>(parent))
            page->ensureWidgetVisible(widget);
    }
    return true;
}

void CControlWindow::showEvent(QShowEvent* event)
{
    // The user returns to the field that he has left. If it is gone, Qt would give him the next one, or a hidden one.
    // He returns to no button: he may have closed another tab with the key that he presses next.
    QWidget* field = focusWidget();
    const bool isOtherField = !field || !IsTabStop(*field, *this) || qobject_cast<QAbstractButton*>(field);
    if (isOtherField)
        field = m_controller.GetActiveView();
    // He may be in another part of the tool, as when it was minimised. Then he stays there, and finds the field later.
    // His own field must not notice: it would lose its selection, and the tool would take his text as entered.
    const QPointer<QWidget> other(m_controller.IsInUse() ? nullptr : window()->focusWidget());
    if (field && (isOtherField || !other))
        field->setFocus(other ? Qt::NoFocusReason : Qt::OtherFocusReason);
    if (other)
        other->setFocus(Qt::NoFocusReason);
    QWidget::showEvent(event);
}

void CControlWindow::focusInEvent(QFocusEvent* event)
{
    if (event->reason() != Qt::OtherFocusReason)
        return;
    FocusFirst();
    // Some tools do this whenever the user returns, and by then, a method may ask him something.
    CApplicationViewBase* const page = m_controller.GetActiveView();
    if (page && qobject_cast<QAbstractButton*>(focusWidget()))
        page->setFocus();
}

void CControlWindow::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_F1)
        m_controller.ShowHelpOfActiveView();
    else
        QWidget::keyPressEvent(event);
}
