#include "ui/online/EditModel.h"

#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/IconCache.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"
#include "ui/online/views/CustomView.h"

#include <QApplication>
#include <QScopedValueRollback>

namespace Online {

namespace {

/// Reads the page again and does nothing else.
constexpr std::int32_t refreshAction = 12;

} // namespace

CEditModel::CEditModel() : m_consistency(*this) {}

CEditModel::~CEditModel() = default;

void CEditModel::OnInitialized()
{
    CUIController& controller = GetController();
    m_core = CoreAccess(GetContext().dtm, DataSetCode::Online, GetContext().progId);
    m_methods.Init(controller, m_core);
    m_consistency.Init(controller, m_core, GetContext().texts);
    m_session.emplace(controller, m_core);
    m_values.emplace(controller, m_core, m_consistency);

    controller.SetCustomViewFactory(this);
    controller.GetStatusArea().ShowProgress(false);
    controller.SetSplitterProportion(0.25);
    controller.HideNavigationArea(false);
    controller.GetNavigationArea().EnablePopupMenu();
    controller.EnableViewChangingEvent(true);

    m_consistency.Request(CConsistencyUploaderProxy::Requester::User);
    SetUpUserInterface(m_core.GetLayoutDescription());
    StartConsistencyCheck();
    controller.UpdateViewState(controller.GetActiveViewId());
}

void CEditModel::Shutdown()
{
    CEditModelBase::Shutdown();
    if (!m_values)
        return;
    GetController().SetCustomViewFactory(nullptr);
    // If the instance has been released, all calls from here on fail.
    m_values->StopReading();
    m_session->DiscardEntries(); // or they would go to the device with the changes of the next window
    if (m_methods.IsRunning())
        m_methods.CancelMethod();
    m_core.ManageEditSession(EditSessionAction::CancelConsistencyUpload, u"CancelConsistencyUpload");
    m_core = {};
}

void CEditModel::StartConsistencyCheck()
{
    if (!m_consistency.IsNeeded())
        return m_consistency.RestoreView();
    GetController().HideNavigationArea(false);
    m_consistency.Expect();
}

// Events

bool CEditModel::ProcessEvent(CUIEventBase& event)
{
    if (m_methods.HandleEvent(event))
        return true;
    // The window looks for a lost device by itself, but the user must hear why his action has no effect. While changes
    // are being written, he hears it with their names.
    if (!m_isNotified && !IsOnline() && NeedsDevice(event) && !m_session->IsApplying() && m_consistency.IsNeeded())
        m_consistency.Request(CConsistencyUploaderProxy::Requester::User);

    const QScopedValueRollback page(m_page, Page::IsOutdated);
    const bool isHandled = CEditModelBase::ProcessEvent(event);
    if (isHandled && m_page == Page::IsOutdated)
        RefreshCurrentView();
    return isHandled;
}

/// Returns whether the user's action needs the device.
bool CEditModel::NeedsDevice(const CUIEventBase& event)
{
    if (const auto* const action = dynamic_cast<const CActionEvent*>(&event))
        return action->actionId != NavigationAction && action->actionId != CancelAction && action->actionId != OkAction;
    return dynamic_cast<const CViewActivatedEvent*>(&event);
}

bool CEditModel::OnAction(CActionEvent& event)
{
    switch (event.actionId) {
    case NavigationAction:
        GetController().HideNavigationArea(event.state != CActionEvent::State::Checked);
        m_isNavigationHidden = GetController().IsNavigationAreaHidden();
        m_page = Page::IsUpToDate;
        break;
    case PrintAction:
        // The frame can fetch and show the document only after this event has ended.
        GetController().GetDispatcher().Post(
            [this] { m_core.SetProperty(Ui::Property::PrintRequest, OnlineFunction); });
        m_page = Page::IsUpToDate;
        break;
    case refreshAction:
        break;
    case OkAction:
        if (!m_methods.IsRunning()) {
            m_session->Apply();
            CloseBy(OkAction);
        }
        break;
    case CancelAction:
        CloseDiscardingEdits();
        m_page = Page::IsUpToDate;
        break;
    case ApplyAction:
        if (m_methods.IsRunning())
            m_page = Page::IsUpToDate;
        else
            m_session->Apply();
        break;
    case CCustomViewBase::PrintButton:
        if (CCustomViewBase* const view = GetCurrentCustomView())
            view->PrintReport();
        break;
    case CCustomViewBase::RefreshButton:
        if (CCustomViewBase* const view = GetCurrentCustomView())
            view->Refresh();
        break;
    default:
        m_methods.StartMethod(event.tag);
    }
    return true;
}

CCustomViewBase* CEditModel::GetCurrentCustomView() const
{
    return dynamic_cast<CCustomViewBase*>(GetController().GetActiveView());
}

// Values

/// Returns false when the control has no parameter.
bool CEditModel::OnValueEntered(CValueEvent& event)
try {
    if (!event.isValid)
        return false;
    const auto id = ParseNumber<std::int32_t>(event.source.tag);
    if (!id)
        return false;
    if (event.source.showInstanceDatasetIcon) {
        const Xml::Document document = Xml::Document::Create();
        const Xml::Node edit = CXMLUtilities::AddElement(
            document, Ui::Element::ApplyData,
            {{Ui::Attribute::EditedParameterId, id.value}, {Ui::Attribute::NewValue, event.value}});
        m_core.ManageEditSession(EditSessionAction::ApplyValue, edit.ToXml());
        return true;
    }
    if (std::u16string refusal = m_core.SetParameterValue(id.value, event.value); !refusal.empty()) {
        // The control keeps the typed text and shows the reason.
        event.Refuse(std::move(refusal));
        m_page = Page::IsUpToDate;
        return true;
    }
    if (!m_methods.IsRunning() && m_core.ManageEditSession(EditSessionAction::RunPostEditActions, event.source.tag))
        m_methods.BeginEditAction();
    return true;
} catch (const ComError&) {
    // The next refresh shows the core's value again.
    LogCurrentException(u"");
    return true;
}

void CEditModel::RefreshCurrentView()
{
    if (m_methods.IsRunning())
        return; // Its page has values of its own, which the user may be changing.
    const std::u16string controls = m_values->Show();
    const std::int32_t viewId = GetController().GetActiveViewId();
    // Each time a page is opened, the device may first have to run actions that prepare its values for editing.
    if (!controls.empty() && viewId != m_preparedView &&
        m_core.ManageEditSession(EditSessionAction::RunPreEditActions, controls)) {
        m_preparedView = viewId;
        m_methods.BeginEditAction();
    }
    m_values->Read();
}

// The end

void CEditModel::CloseDiscardingEdits()
{
    if (m_methods.IsRunning() && Ask(TextKey{u"ONLINEUI_ASK_CLOSE_UI"}, Fdt::MessageButtons::YesNo,
                                     Fdt::DefaultButton::No) != Fdt::PressedButton::Yes)
        return;
    m_session->Cancel();
    if (CApplicationViewBase* const view = GetController().GetActiveView())
        view->GiveUpEntries();
    CloseBy(CancelAction);
}

bool CEditModel::CanClose()
try {
    if (!GetClosedBy() && IsMethodRunning()) {
        m_core.ShowMessage(Fdt::MessageType::Information, GetText(TextKey{u"ONLINEUI_MSGBOX_TITLE"}),
                           GetText(TextKey{u"ONLINEUI_CANNOT_CLOSE_UI"}));
        return false;
    }
    const CApplicationViewBase* const view = GetController().GetActiveView();
    const bool mustAsk = view && (GetClosedBy() ? view->HasBlockingInput() : HasEntries(*view));
    if (mustAsk && !MayLoseEntries(*view))
        return false;
    return true;
} catch (const ComError&) {
    return true; // The instance has been released, so nobody can be asked.
}

bool CEditModel::IsOnline() const
{
    return GetController().GetDeviceState() == ShownDeviceState::Connected;
}

/// The connection may have been lost while the user was being asked. Its notification waits until he has answered.
bool CEditModel::CanWrite() const
{
    return ShownDeviceStateOf(ReadState()) == ShownDeviceState::Connected;
}

/// Losing the connection ends a method, but the notification may not have arrived when the instance is released.
bool CEditModel::IsMethodRunning() const
try {
    return m_methods.IsRunning() && ShownDeviceStateOf(ReadState()) != ShownDeviceState::Disconnected;
} catch (const ComError&) {
    return false;
}

std::u16string CEditModel::ReadState() const
{
    const Xml::Document information = Xml::Parse(m_core.GetDTMInfo()).document;
    return information ? CXMLUtilities::GetNodeValue(information, u"//@state") : std::u16string();
}

Fdt::PressedButton CEditModel::Ask(std::u16string_view key, Fdt::MessageButtons buttons,
                                   Fdt::DefaultButton defaultButton) const
{
    const std::u16string_view title =
        key.starts_with(u"CUSTOM_") ? TextKey{u"CUSTOM_MSGBOX_TITLE"} : TextKey{u"ONLINEUI_MSGBOX_TITLE"};
    return m_core.Ask(GetText(title), GetText(key), buttons, defaultButton);
}

// Notifications

void CEditModel::UpdateUI(UpdateCode code, const std::u16string& text)
{
    const QScopedValueRollback isNotified(m_isNotified, true);
    CEditModelBase::UpdateUI(code, text);
}

void CEditModel::ProcessNotification(UpdateCode code, const std::u16string& text)
{
    if (m_consistency.UpdateUI(code, text) || m_methods.UpdateUI(code, text))
        return;
    switch (code) {
    case UpdateCode::StatusChanged:
        return OnDTMInfo(text);
    case UpdateCode::ValueRefreshed:
    case UpdateCode::DescriptionChanged:
        return m_values->ShowParameter(text);
    case UpdateCode::LayoutChanged:
        return SetOutdated(Outdated::ShownView);
    case UpdateCode::ViewsOutdated:
        // Another valve may answer after a check, and its curves are not those that are shown.
        return SetOutdated(m_consistency.IsRunning() ? Outdated::Everything : Outdated::AllViews);
    case UpdateCode::DeviceExchanged:
        // The core has given up the other entries for the former device.
        if (CApplicationViewBase* const view = GetController().GetActiveView())
            view->GiveUpEntries();
        return SetOutdated(Outdated::Everything);
    case UpdateCode::NavigationChanged:
        GetController().GetNavigationArea().ApplyViewStates(text);
        return GetController().UpdateViewState(GetController().GetActiveViewId());
    case UpdateCode::DownloadFinished:
    case UpdateCode::UploadFinished:
    case UpdateCode::DeviceDataChanged:
        return RefreshCurrentView();
    case UpdateCode::WritingStarted:
    case UpdateCode::WritingProgress:
        return m_session->ShowProgress(code, text);
    case UpdateCode::WritingFinished:
        m_session->ShowProgress(code, text);
        return RefreshCurrentView();
    case UpdateCode::BusyText:
        return GetController().GetStatusArea().SetText(text);
    case UpdateCode::DeviceRecords:
    case UpdateCode::HistogramData:
        for (const auto& [id, view] : GetController().GetViews()) {
            auto* const customView = dynamic_cast<CCustomViewBase*>(view);
            if (customView && customView->OnCustomData(text))
                break;
        }
        return;
    default:
        return;
    }
}

void CEditModel::OnDTMInfo(const std::u16string& text)
{
    const Xml::Document note = Xml::Parse(text).document;
    if (!note)
        return;
    if (const std::u16string state = CXMLUtilities::GetNodeValue(note, u"//@state"); !state.empty()) {
        m_consistency.OnDeviceState(state);
        GetController().UpdateEnableState();
        RefreshCurrentView();
    }
    if (CXMLUtilities::GetNodeValue(note, u"//@languageChanged") == u"1")
        SetOutdated(Outdated::Everything);
}

// Views

bool CEditModel::OnViewActivated(CViewActivatedEvent& event)
{
    RememberView(event.viewId);
    m_values->StopReading();
    if (event.viewId != m_preparedView)
        m_preparedView.reset();
    if (CApplicationViewBase* const view = GetController().GetView(event.viewId))
        view->UpdateEnableStates();
    m_consistency.SetViewToRestore(event.viewId);
    return true;
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event)
{
    GetController().SetLayoutDescription(m_core.GetViewLayoutDescription(event.viewId));
    m_page = Page::IsUpToDate;
    return true;
}

bool CEditModel::OnViewChanging(CViewChangingEvent& event)
{
    m_page = Page::IsUpToDate;
    const CApplicationViewBase* const view = GetController().GetActiveView();
    // The navigation may have been rebuilt and still show the same page.
    if (m_isRebuilding || !view || event.newViewId == view->GetViewId())
        return true;
    if (m_methods.IsRunning()) {
        event.isChangeAllowed = false;
        return true;
    }
    // Enter the typed text first, so that it counts as a change.
    QWidget* const field = QApplication::focusWidget();
    if (field && view->isAncestorOf(field))
        field->clearFocus();
    event.isChangeAllowed = MayLeave(*view);
    return true;
}

bool CEditModel::MayLeave(const CApplicationViewBase& view)
{
    const bool hasEntries = HasEntries(view);
    if (hasEntries && !MayLoseEntries(view))
        return false;
    // Nobody updates a hidden view, so its state would stay in the status area. It is rebuilt when it is next opened.
    if (hasEntries || view.GetViewState() == DataState::NotAvailable)
        GetController().RemoveView(GetController().GetActiveViewId());
    return true;
}

/// Returns whether the user has entered something and not applied it.
bool CEditModel::HasEntries(const CApplicationViewBase& view) const
{
    return view.HasBlockingInput() || view.HasApplicableChanges();
}

/// Asks the user what to do with his entries on the page, and does it. Returns false when he wants to stay.
bool CEditModel::MayLoseEntries(const CApplicationViewBase& view)
{
    const auto mayDrop = [this](std::u16string_view question) {
        if (Ask(question, Fdt::MessageButtons::OkCancel, Fdt::DefaultButton::Cancel) != Fdt::PressedButton::Ok)
            return false;
        m_session->DiscardEntries();
        return true;
    };
    if (view.HasBlockingInput())
        return mayDrop(view.HasApplicableChanges()
                           ? TextKey{u"CUSTOM_VIEW_CHANGE_WITH_INVALID_PARAMETER_MESSAGE"}
                           : TextKey{u"CUSTOM_VIEW_CHANGE_WITH_INVALID_PARAMETER_MESSAGE_ONLY"});
    constexpr TextKey withoutConnection{u"CUSTOM_VIEW_CHANGE_WITHOUT_CONNECTION_MESSAGE"};
    if (!CanWrite())
        return mayDrop(withoutConnection);
    switch (Ask(TextKey{u"CUSTOM_VIEW_CHANGE_MESSAGE"}, Fdt::MessageButtons::YesNoCancel, Fdt::DefaultButton::No)) {
    case Fdt::PressedButton::Yes:
        if (!CanWrite())
            return mayDrop(withoutConnection);
        m_session->Apply();
        return true;
    case Fdt::PressedButton::No:
        m_session->DiscardEntries();
        return true;
    default:
        return false;
    }
}

void CEditModel::Refresh(Outdated outdated)
{
    if (outdated == Outdated::ShownView)
        ReloadLayout();
    else
        Rebuild(outdated);
}

void CEditModel::ReloadLayout()
{
    const std::int32_t viewId = GetController().GetActiveViewId();
    if (CCustomViewBase::IsCustomViewId(viewId))
        return;
    const CUIController::Rebuild rebuild(GetController());
    GetController().SetLayoutDescription(m_core.GetViewLayoutDescription(viewId));
    GetController().ActivateView(viewId);
}

void CEditModel::Rebuild(Outdated outdated)
{
    CUIController& controller = GetController();
    // Keep the old pages if there is no new layout.
    const std::u16string layout = m_core.GetLayoutDescription();
    if (!Xml::Parse(layout).document)
        return;
    const CUIController::Rebuild rebuild(controller);
    const QScopedValueRollback isRebuilding(m_isRebuilding, true);

    const std::int32_t viewId = controller.GetActiveViewId();
    const CApplicationViewBase* const formerView = controller.GetActiveView();
    const QPoint offset = formerView ? formerView->GetScrollOffset() : QPoint();
    if (outdated == Outdated::AllViews && CCustomViewBase::IsCustomViewId(viewId))
        m_keptView = controller.TakeView(viewId);
    controller.RemoveAllViews();
    SetUpUserInterface(layout);

    CNavigationArea& navigation = controller.GetNavigationArea();
    if (!navigation.SelectByViewId(viewId))
        navigation.Select(navigation.FindItemByTag(u"RootItem"));
    if (CApplicationViewBase* const view = controller.GetView(viewId))
        view->SetScrollOffset(offset);
    // The new layout may no longer have this page.
    m_keptView.reset();
}

void CEditModel::RestoreUserInterface()
{
    if (m_methods.IsRunning())
        SetOutdated(Outdated::AllViews);
    else
        SetUpUserInterface(m_core.GetLayoutDescription());
}

std::unique_ptr<CApplicationViewBase> CEditModel::CreateCustomView(std::int32_t viewId, const Xml::Node& element)
{
    if (m_keptView && m_keptView->GetViewId() == viewId)
        return std::move(m_keptView);
    return CCustomViewBase::Create(viewId, element, GetController(), m_core);
}

// What can be used now

bool CEditModel::IsEditAllowed() const
{
    // A method says itself what can be edited on its page.
    return HasEditRight() && (m_methods.IsEditAllowed() || IsOnline());
}

bool CEditModel::HasEditRight() const
{
    if (const std::optional<bool> onPage = m_methods.IsEditAllowed())
        return *onPage && GetController().IsDataSetLocked();
    return CEditModelBase::IsEditAllowed();
}

void CEditModel::UpdateDataSetState(std::int32_t viewId)
{
    CEditModelBase::UpdateDataSetState(viewId);
    const CApplicationViewBase* const view = GetController().GetActiveView();
    if (view && m_methods.IsRunning())
        m_methods.EnableOkButton(view->GetViewState() != DataState::SemanticError);
}

void CEditModel::UpdateAreas()
{
    CEditModelBase::UpdateAreas();
    CUIController& controller = GetController();
    const bool isMethodRunning = m_methods.IsRunning();
    const bool isApplying = m_session->IsApplying();
    controller.GetNavigationArea().EnableTree(!IsBusy() && !isApplying);
    controller.HideToolbarArea(isMethodRunning || m_consistency.IsAwaited());
    for (const WindowAction action : {NavigationAction, PrintAction})
        controller.GetToolbarArea().EnableButton(action, !IsBusy());

    const CApplicationViewBase* const view = controller.GetActiveView();
    const bool canApply = IsOnline() && !isMethodRunning && !isApplying && view && view->HasApplicableChanges() &&
                          !view->HasBlockingInput();
    for (const WindowAction action : {OkAction, ApplyAction})
        controller.GetActionArea().EnableAction(action, canApply);
    controller.GetActionArea().EnableAction(CancelAction, !isMethodRunning && GetClosedBy() != CancelAction);
}

// The user interface around the views

void CEditModel::SetUpUserInterface(std::u16string_view layout)
{
    CUIController& controller = GetController();
    AddEndActions();
    controller.GetStatusArea().SetDataSource(CStatusArea::DataSource::Device);
    controller.GetStatusArea().SetDirectMode(false);
    ShowDevice(m_core);
    controller.SetLayoutDescription(layout);
    if (m_isNavigationHidden)
        controller.HideNavigationArea(*m_isNavigationHidden);
    else
        m_isNavigationHidden = controller.IsNavigationAreaHidden();
    if (!controller.IsNavigationAreaHidden())
        controller.GetNavigationArea().ExpandAll();
    SetUpToolbar();
}

void CEditModel::SetUpToolbar()
{
    constexpr std::int32_t treeIcon = 20;
    constexpr std::int32_t printIcon = 202;
    CToolbarArea& toolbar = GetController().GetToolbarArea();
    toolbar.DeleteButton(NavigationAction);
    toolbar.DeleteButton(PrintAction);
    toolbar.AddIconButton(NavigationAction, GetCachedIcon(treeIcon),
                          GetController().IsNavigationAreaHidden() ? CToolbarArea::ButtonType::Unchecked
                                                                   : CToolbarArea::ButtonType::Checked,
                          GetText(TextKey{u"TOOLBAR_SHOW_NAV_TREE"}));
    toolbar.AddIconButton(PrintAction, GetCachedIcon(printIcon), CToolbarArea::ButtonType::Push,
                          GetText(TextKey{u"TOOLBAR_PRINT_UI"}));
}

} // namespace Online
