#include "ui/common/shell/UIController.h"

#include "platform/xml/Document.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/CustomDialogControl.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/IdentificationArea.h"
#include "ui/common/shell/LayoutDescriptionParser.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/shell/UIEditModel.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QLineEdit>
#include <QSplitter>
#include <QStackedWidget>
#include <algorithm>

CUIController::CUIController(Dispatcher& dispatcher, const ITextResource& texts)
    : m_dispatcher(dispatcher), m_texts(texts)
{
}

CUIController::~CUIController() = default;

bool CUIController::HandleEvent(CUIEventBase& event)
{
    return m_dispatcher.Handle([&] { return m_editModel && m_editModel->HandleEvent(event); });
}

bool CUIController::IsEditAllowed() const
{
    return !m_editModel || m_editModel->IsEditAllowed();
}

bool CUIController::HasEditRight() const
{
    return !m_editModel || m_editModel->HasEditRight();
}

void CUIController::UpdateViewState(std::int32_t viewId)
{
    if (m_areas.navigation)
        m_areas.navigation->UpdateItemState(viewId);
    if (m_editModel)
        m_editModel->UpdateDataSetState(viewId);
}

void CUIController::ShowHelp(std::int32_t viewId, std::uint32_t helpContextId)
{
    if (m_editModel)
        m_editModel->ShowHelp(viewId, helpContextId);
}

void CUIController::ShowHelpOfActiveView()
{
    const CApplicationViewBase* const view = GetActiveView();
    ShowHelp(view ? view->GetViewId() : 0, view ? view->GetHelpContextId() : 0);
}

// Views

void CUIController::ActivateView(std::int32_t viewId)
{
    m_dispatcher.Handle([&] { return ShowView(viewId); });
}

bool CUIController::ShowView(std::int32_t viewId)
{
    if (!GetView(viewId) && m_editModel) {
        CViewRequestEvent request(viewId);
        m_editModel->HandleEvent(request);
    }
    CApplicationViewBase* const view = GetView(viewId);
    if (!view)
        return false;
    if (CApplicationViewBase* const former = GetActiveView())
        former->Deactivate();
    m_activeViewId = viewId;
    m_areas.views->setCurrentWidget(view);
    view->Activate();
    CViewActivatedEvent activated(viewId);
    return HandleEvent(activated);
}

CApplicationViewBase* CUIController::GetView(std::int32_t viewId) const
{
    const auto view = m_views.find(viewId);
    return view == m_views.end() ? nullptr : view->second;
}

void CUIController::AddView(std::unique_ptr<CApplicationViewBase> view)
{
    const std::int32_t viewId = view->GetViewId();
    RemoveView(viewId);
    Get(m_areas.views).addWidget(view.get());
    m_views[viewId] = view.release();
}

void CUIController::RemoveView(std::int32_t viewId)
{
    // A field of the view may have the focus. Its half-typed text must not be entered.
    if (CApplicationViewBase* const view = GetView(viewId))
        view->BlockEvents();
    if (std::unique_ptr<CApplicationViewBase> view = TakeView(viewId))
        view.release()->deleteLater();
}

void CUIController::RemoveAllViews()
{
    while (!m_views.empty())
        RemoveView(m_views.begin()->first);
}

std::unique_ptr<CApplicationViewBase> CUIController::TakeView(std::int32_t viewId)
{
    std::unique_ptr<CApplicationViewBase> view(GetView(viewId));
    if (!view)
        return nullptr;
    m_views.erase(viewId);
    if (view->IsActive())
        view->Deactivate();
    // Show an empty page until another view is activated.
    if (m_areas.views->currentWidget() == view.get())
        m_areas.views->setCurrentIndex(0);
    m_areas.views->removeWidget(view.get());
    view->hide();
    view->setParent(nullptr);
    return view;
}

void CUIController::SetControlData(std::int32_t viewId, const ViewData& values)
{
    if (CApplicationViewBase* const view = GetView(viewId))
        view->SetControlData(values);
}

void CUIController::UpdateEnableState()
{
    for (const auto& [id, view] : m_views)
        view->UpdateEnableStates();
}

void CUIController::SetLayoutDescription(std::u16string_view description)
{
    CLayoutDescriptionParser(*this, GetNavigationArea(), m_customViews).Parse(description);
}

namespace {

/// Returns the parts of a control that can have the focus.
QWidgetList FindFields(const CFdtControlBase& control)
{
    QWidgetList fields;
    for (QWidget* widget : control.findChildren<QWidget*>()) {
        if (widget->focusPolicy() & Qt::TabFocus && !widget->focusProxy())
            fields.push_back(widget);
    }
    return fields;
}

} // namespace

std::vector<CFdtControlBase*> CUIController::Rebuild::FindControls(const CApplicationViewBase& view,
                                                                   std::u16string_view tag)
{
    std::vector<CFdtControlBase*> controls;
    for (const auto& [id, control] : view.GetControls()) {
        if (control->GetTag() == tag)
            controls.push_back(control);
    }
    return controls;
}

CUIController::Rebuild::Place CUIController::Rebuild::FindPlace(const CApplicationViewBase& view,
                                                                CFdtControlBase& control)
{
    const auto controls = FindControls(view, control.GetTag());
    return {control.GetTag(), std::ranges::find(controls, &control) - controls.begin()};
}

CFdtControlBase* CUIController::Rebuild::FindControl(const CApplicationViewBase& view, const Place& place)
{
    const auto controls = FindControls(view, place.tag);
    return place.index < std::ssize(controls) ? controls[static_cast<std::size_t>(place.index)] : nullptr;
}

CUIController::Rebuild::Rebuild(const CUIController& controller)
    : m_controller(controller)
    , m_area(&Get(controller.m_areas.splitter))
    , m_focusWidget(m_area->window()->focusWidget())
{
    m_area->setUpdatesEnabled(false);
    const CApplicationViewBase* const view = controller.GetActiveView();
    if (!view)
        return;
    QWidget* const field = m_focusWidget;
    for (const auto& [id, control] : view->GetControls()) {
        if (const auto entry = control->KeepEntry())
            m_entries.emplace_back(FindPlace(*view, *control), *entry);
        if (field && control->isAncestorOf(field)) {
            m_focused = FindPlace(*view, *control);
            m_field = FindFields(*control).indexOf(field);
        }
    }
    if (const auto* const text = dynamic_cast<const QLineEdit*>(field))
        m_selection.emplace(*text);
}

CUIController::Rebuild::~Rebuild()
{
    if (!m_area)
        return;
    m_area->setUpdatesEnabled(true);
    CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!view)
        return;
    for (const auto& [place, entry] : m_entries) {
        if (CFdtControlBase* const control = FindControl(*view, place))
            control->RestoreEntry(entry);
    }
    RestoreFocus(*view);
}

void CUIController::Rebuild::RestoreFocus(CApplicationViewBase& view) const
{
    const CFdtControlBase* const control = m_focused ? FindControl(view, *m_focused) : nullptr;
    const QWidgetList fields = control ? FindFields(*control) : QWidgetList();
    if (m_field < 0 || m_field >= fields.size()) {
        // Qt passes the focus on to some field. That may be a button, and the user's next key would press it. "Cancel"
        // follows "Apply".
        if (view.window()->focusWidget() != m_focusWidget && m_controller.IsInUse())
            view.setFocus();
        return;
    }
    fields[m_field]->setFocus();
    if (auto* const text = dynamic_cast<QLineEdit*>(fields[m_field]); text && m_selection)
        m_selection->Restore(*text);
}

// Areas

bool CUIController::IsInUse() const
{
    const QWidget& window = *Get(m_areas.splitter).parentWidget();
    const QWidget* const field = window.window()->focusWidget();
    const bool isElsewhere = field && !window.isAncestorOf(field) && !field->isAncestorOf(&window);
    return window.isVisible() && !isElsewhere;
}

void CUIController::HideActionArea(bool hide)
{
    GetActionArea().setHidden(hide);
}

void CUIController::HideToolbarArea(bool hide)
{
    GetToolbarArea().setHidden(hide);
}

void CUIController::HideStatusArea(bool hide)
{
    GetStatusArea().setHidden(hide);
}

void CUIController::HideIdentificationArea(bool hide)
{
    GetIdentificationArea().setHidden(hide);
}

void CUIController::HideNavigationArea(bool hide)
{
    GetNavigationArea().setHidden(hide);
}

bool CUIController::IsNavigationAreaHidden() const
{
    return GetNavigationArea().isHidden();
}

void CUIController::SetSplitterProportion(double share)
{
    if (share == m_splitterShare)
        return;
    m_splitterShare = share;
    ApplySplitterPosition();
}

void CUIController::SetSplitterPosition(std::int32_t position)
{
    m_splitterPosition = position;
    if (m_splitterShare == 0)
        ApplySplitterPosition();
}

void CUIController::ApplySplitterPosition()
{
    QSplitter& splitter = Get(m_areas.splitter);
    const bool isInPixels = m_splitterShare == 0 && m_splitterPosition >= 0;
    // If only the view stretches, the navigation keeps its pixels. Otherwise, the sizes count as shares.
    splitter.setStretchFactor(1, isInPixels ? 1 : 0);
    const int whole = 1000;
    const int left = static_cast<int>((m_splitterShare == 0 ? 0.5 : m_splitterShare) * whole);
    splitter.setSizes({isInPixels ? m_splitterPosition : left, whole - left});
}

// The session

void CUIController::ApplyDtmInfo(std::u16string_view information)
{
    const Xml::Document document = Xml::Parse(information).document;
    if (!document)
        return;
    const auto read = [&](std::u16string_view query) { return CXMLUtilities::GetNodeValue(document, query); };
    CStatusArea& status = GetStatusArea();

    if (const auto enabled = read(u"//@isPrivateDialogEnabled"); !enabled.empty())
        m_isPrivateDialogEnabled = enabled == u"1";
    if (const auto level = read(u"//@userLevel"); !level.empty()) {
        m_userLevel = level;
        status.SetUserLevelByName(level);
        UpdateEnableState();
    }
    if (const auto state = read(u"//@state"); !state.empty()) {
        m_deviceState = ShownDeviceStateOf(state);
        status.SetDeviceState(m_deviceState);
    }
    if (const auto state = read(u"//@dataSetState"); !state.empty())
        status.SetDataSetStateByName(state);
    if (const auto isCommunicating = read(u"//@isCommunicating"); !isCommunicating.empty())
        status.SetCommunicating(isCommunicating == u"1");
}

void CUIController::UpdateUI(UpdateCode code, const std::u16string& text)
{
    if (!m_areas.views)
        return;
    if (code == UpdateCode::StatusChanged)
        ApplyDtmInfo(text);
    GetIdentificationArea().UpdateUI(code, text);
    if (m_editModel)
        m_editModel->UpdateUI(code, text);

    // A notified view may replace others, so look up each view by its id.
    std::vector<std::int32_t> viewIds{m_activeViewId};
    if (m_notifyAllViews) {
        viewIds.clear();
        for (const auto& [id, view] : m_views)
            viewIds.push_back(id);
    }
    for (const std::int32_t id : viewIds) {
        if (CApplicationViewBase* const view = GetView(id))
            view->OnNotification(code, text);
    }
    for (const auto& [id, dialog] : m_dialogs)
        dialog->UpdateUI(code, text);
}

bool CUIController::AddDialog(std::int32_t id, std::unique_ptr<CustomDialog> dialog)
{
    return m_dialogs.try_emplace(id, std::move(dialog)).second;
}

CustomDialog* CUIController::FindDialog(std::int32_t id) const
{
    const auto dialog = m_dialogs.find(id);
    return dialog == m_dialogs.end() ? nullptr : dialog->second.get();
}

void CUIController::Shutdown()
{
    m_dialogs.clear();
    for (const auto& [id, view] : m_views) {
        view->BlockEvents();
        if (view->IsActive())
            view->Deactivate();
    }
    // Losing the focus during its deletion, a field would call a partly destroyed control.
    if (QWidget* const field = m_areas.views ? m_areas.views->focusWidget() : nullptr)
        field->clearFocus();
    m_views.clear();
    m_areas = {};
    m_editModel = nullptr;
}
