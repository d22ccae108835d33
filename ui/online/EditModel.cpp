#include "ui/online/EditModel.h"

#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Numbers.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/Controller.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/IconCache.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/TextResource.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/views/ApplicationView.h"
#include "ui/online/views/CustomView.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <algorithm>
#include <set>

using namespace std::chrono_literals;

namespace Online {

namespace {

/// What the core takes for the online user interface when it prints.
constexpr std::int32_t printedFunction = 3;

/// Only reads the page again.
constexpr std::int32_t refreshAction = 12;

constexpr auto defaultRefreshPeriod = 5000ms;
constexpr auto statusTextTime = 5000ms;
/// A lost device is not asked for again sooner than this.
constexpr auto reconnectPause = 5000ms;

std::optional<std::int32_t> ToParameterId(std::u16string_view tag)
{
    const ParsedNumber<std::int32_t> id = ParseNumber<std::int32_t>(tag);
    return id ? std::optional(id.value) : std::nullopt;
}

/// Prepares the core's answer for pages of the device, where a value is shown that can only be written, too.
void PrepareViewData(const Xml::Document& answer, const std::set<std::u16string>& instanceTags)
{
    for (Xml::Node element : answer.SelectNodes(u"//ControlData")) {
        // Pictures, buttons and unknown ids have none.
        const std::u16string parameterId(element.GetAttribute(Ui::Attribute::ParameterId));
        if (parameterId.empty())
            continue;
        const std::u16string_view handling = element.GetAttribute(Ui::Attribute::Handling);
        if (handling == u"ParameterHandlingWrite") {
            element.SetAttribute(Ui::Attribute::Enabled, 1);
        } else if (handling == u"ParameterHandlingNone") {
            element.SetAttribute(Ui::Attribute::Available, 1);
        } else {
            if (instanceTags.contains(parameterId))
                continue;
            if (element.FindAttribute(Ui::Attribute::Enabled))
                element.SetAttribute(Ui::Attribute::Enabled, 0);
        }
        // What the user has entered doesn't grow old before it is applied.
        if (element.GetAttribute(Ui::Attribute::Modified) == u"1")
            element.SetAttribute(Ui::Attribute::Available, 1);
        // The tag belongs to the stored data set.
        if (parameterId == u"1")
            element.SetAttribute(Ui::Attribute::Enabled, 0);
    }
}

std::vector<std::int32_t> FindRefreshingParameters(const Xml::Document& answer)
{
    std::vector<std::int32_t> ids;
    for (const Xml::Node& id : answer.SelectNodes(u"//*[@refreshing='1']/@parameterID")) {
        if (const auto parameterId = ToParameterId(id.Value()))
            ids.push_back(*parameterId);
    }
    return ids;
}

std::set<std::u16string> FindInstanceTags(const CApplicationViewBase& view)
{
    std::set<std::u16string> tags;
    for (const auto& [id, control] : view.GetControls()) {
        if (control->IsShowInstanceDatasetIcon())
            tags.insert(control->GetTag());
    }
    return tags;
}

} // namespace

CEditModel::CEditModel() : m_consistency(*this) {}

CEditModel::~CEditModel() = default;

void CEditModel::OnInitialized()
{
    m_core = CoreAccess(GetContext().dtm, DataSetCode::Online, GetContext().progId);
    m_methods.Init(GetController(), m_core, *this);
    m_consistency.Init(GetController(), m_core, GetContext().texts);

    CUIController& controller = GetController();
    controller.SetCustomViewFactory(this);
    controller.GetStatusArea().ShowProgress(false);
    controller.SetSplitterProportion(0.25);
    controller.HideNavigationArea(false);
    controller.GetNavigationArea().EnablePopupMenu();
    controller.EnableViewChangingEvent(true);

    // A tick becomes a task of its own, unless the last one still waits.
    QObject::connect(&m_readTimer, &QTimer::timeout, &m_readTimer, [this] {
        if (!std::exchange(m_isReadQueued, true))
            GetController().GetDispatcher().Post([this] { ReadRefreshingParameters(); });
    });
    m_statusTimer.setSingleShot(true);
    QObject::connect(&m_statusTimer, &QTimer::timeout, &m_statusTimer,
                     [this] { GetController().GetStatusArea().SetText({}); });
    m_connectTimer.setSingleShot(true);

    m_readTimer.setInterval(defaultRefreshPeriod);
    try {
        m_readTimer.setInterval(ToNumber<std::int32_t>(m_core.GetProperty(Ui::Property::CyclicTimeInterval)));
    } catch (const ComError&) {
        // The usual period will do.
    }

    SetUpUserInterface(m_core.GetLayoutDescription());
    StartConsistencyCheck();
    controller.UpdateViewState(controller.GetActiveViewId());
    EnableOkAndApply(false);
}

void CEditModel::Shutdown()
{
    m_readTimer.stop();
    m_statusTimer.stop();
    m_connectTimer.stop();
    GetController().SetCustomViewFactory(nullptr);
    if (m_methods.IsRunning())
        m_methods.CancelMethod();
    m_core.CancelParameterReads();
    m_core.ManageEditSession(EditSessionAction::CancelConsistencyUpload, u"CancelConsistencyUpload");
    CEditModelBase::Shutdown();
}

// Events

bool CEditModel::HandleEvent(CUIEventBase& event)
{
    if (m_methods.HandleEvent(event))
        return true;
    if (!m_isOnline && NeedsDevice(event))
        OpenEditSession();

    m_page = Page::IsOutdated;
    const bool isHandled = CEditModelBase::HandleEvent(event);
    if (isHandled && m_page == Page::IsOutdated)
        RefreshCurrentView();
    UpdateOkAndApply();
    return isHandled;
}

bool CEditModel::OnAction(CActionEvent& event)
{
    switch (event.actionId) {
    case NavigationAction:
        GetController().HideNavigationArea(event.state != CActionEvent::State::Checked);
        m_isNavigationHidden = GetController().IsNavigationAreaHidden();
        m_page = Page::IsUpToDate;
        return true;
    case PrintAction:
        // The frame may ask for the document, and shows it, only after this event.
        GetController().GetDispatcher().Post(
            [this] { m_core.SetProperty(Ui::Property::PrintRequest, printedFunction); });
        m_page = Page::IsUpToDate;
        return true;
    case refreshAction:
        return true;
    case OkAction:
        if (!m_methods.IsRunning()) {
            m_core.ManageEditSession(EditSessionAction::Commit);
            m_isClosing = true;
            RequestClose();
        }
        return true;
    case CancelAction:
        CloseDiscardingEdits();
        m_page = Page::IsUpToDate;
        return true;
    case ApplyAction:
        if (!m_methods.IsRunning()) {
            ApplyEdits();
            m_page = Page::IsUpToDate;
        }
        return true;
    case CCustomViewBase::PrintButton:
        if (CCustomViewBase* const view = GetCurrentCustomView())
            view->PrintReport();
        return true;
    case CCustomViewBase::RefreshButton:
        if (CCustomViewBase* const view = GetCurrentCustomView())
            view->Refresh();
        return true;
    default:
        m_methods.StartMethod(event.tag);
        return true;
    }
}

void CEditModel::CloseDiscardingEdits()
{
    GetController().GetActionArea().EnableAction(CancelAction, false);
    if (m_methods.IsRunning() && Ask(TextKey{u"ONLINEUI_ASK_CLOSE_UI"}, Fdt::MessageButtons::YesNo,
                                     Fdt::DefaultButton::No) != Fdt::PressedButton::Yes)
        return;
    DiscardEdits();
    m_isClosing = true;
    RequestClose();
}

bool CEditModel::CanClose()
{
    if (m_isClosing)
        return true;
    if (m_methods.IsRunning()) {
        const ITextResource& texts = GetContext().texts;
        m_core.ShowMessage(Fdt::MessageType::Information, texts.GetText(TextKey{u"ONLINEUI_MSGBOX_TITLE"}),
                           texts.GetText(TextKey{u"ONLINEUI_CANNOT_CLOSE_UI"}));
        return false;
    }
    m_core.ManageEditSession(EditSessionAction::ConfirmClose);
    return true;
}

// Values

bool CEditModel::SetValue(CValueEvent& event, std::u16string_view value)
{
    const std::optional<std::int32_t> id = ToParameterId(event.source.tag);
    if (!id)
        return false;
    if (event.source.showInstanceDatasetIcon) {
        const Xml::Document document = Xml::Document::Create();
        const Xml::Node edit =
            CXMLUtilities::AddElement(document, Ui::Element::ApplyData,
                                      {{Ui::Attribute::EditedParameterId, *id}, {Ui::Attribute::NewValue, value}});
        m_core.ManageEditSession(EditSessionAction::ApplyValue, edit.ToXml());
        return true;
    }
    if (std::u16string refusal = m_core.SetParameterValue(*id, value); !refusal.empty()) {
        // The control shows the reason beside what was typed.
        event.Refuse(std::move(refusal));
        m_page = Page::IsUpToDate;
        return true;
    }
    if (!m_methods.IsRunning() && m_core.ManageEditSession(EditSessionAction::RunPostEditActions, event.source.tag))
        m_methods.BeginEditAction();
    return true;
}

bool CEditModel::OnBitEnumSet(CBitEnumSetEvent& event)
{
    return !event.isValid || SetValue(event, PrintNumber(event.value));
}

bool CEditModel::OnComboBoxSet(CComboBoxSetEvent& event)
{
    return event.index >= 0 && SetValue(event, event.choice.tag);
}

bool CEditModel::OnTextDataSet(CTextDataSetEvent& event)
{
    if (CApplicationViewBase* const view = GetController().GetActiveView())
        view->MarkControl(event.source.controlId);
    return event.isValid && SetValue(event, event.text);
}

bool CEditModel::OnGenericSet(CGenericSetEvent& event)
{
    return !event.isValid || SetValue(event, event.text);
}

bool CEditModel::OnOptionSet(COptionSetEvent& event)
{
    return SetValue(event, event.choice.tag);
}

void CEditModel::RefreshCurrentView()
{
    const CApplicationViewBase* view = GetController().GetActiveView();
    if (!view)
        return;
    const std::int32_t viewId = view->GetViewId();
    const std::u16string controls = view->BuildListOfControls();
    const Xml::Document answer = Xml::Parse(m_core.GetViewData(controls)).document;
    if (!answer)
        return;
    PrepareViewData(answer, FindInstanceTags(*view));
    GetController().SetControlData(viewId, answer.DocumentElement().ToXml());

    // An action that the view asks for may lock the pages, so it comes after the values.
    if (!m_methods.IsRunning() && m_core.ManageEditSession(EditSessionAction::RunPreEditActions, controls))
        m_methods.BeginEditAction();

    m_refreshingParameters = FindRefreshingParameters(answer);
    view = GetController().GetView(viewId);
    if (view)
        RequestReads(*view);
    if (!m_refreshingParameters.empty())
        m_readTimer.start();
}

void CEditModel::RequestReads(const CApplicationViewBase& view) const
{
    // Many controls may show bits of one parameter. What the user has changed would be read over.
    std::set<std::int32_t> ids;
    for (const auto& [controlId, control] : view.GetControls()) {
        if (control->IsShowInstanceDatasetIcon() || control->IsModified())
            continue;
        if (const auto id = ToParameterId(control->GetTag()))
            ids.insert(*id);
    }
    for (const std::int32_t id : ids)
        m_core.RequestParameterRead(id);
}

void CEditModel::ReadRefreshingParameters()
{
    m_isReadQueued = false;
    if (!m_consistency.IsIdle())
        return;
    for (const std::int32_t id : m_refreshingParameters)
        m_core.RequestParameterRead(id);
}

void CEditModel::OnParameterChanged(const std::u16string& parameterId)
{
    // One read of a live value brings news of some fifty parameters; most aren't on the page.
    const CApplicationViewBase* const view = GetController().GetActiveView();
    if (!view || !view->HasControlWithTag(parameterId))
        return;
    const std::optional<std::int32_t> id = ToParameterId(parameterId);
    const Xml::Document description = id ? Xml::Parse(m_core.GetParameterDescription(*id)).document : Xml::Document();
    if (!description)
        return;
    PrepareViewData(description, FindInstanceTags(*view));
    GetController().SetControlData(view->GetViewId(), description.DocumentElement().ToXml());
}

// Notifications

void CEditModel::UpdateUI(UpdateCode code, const std::u16string& text)
{
    if (m_consistency.UpdateUI(code, text) || m_methods.UpdateUI(code, text))
        return;
    switch (code) {
    case UpdateCode::StatusChanged:
        OnDTMInfo(text);
        break;
    case UpdateCode::ValueInvalidated:
    case UpdateCode::DescriptionChanged:
        OnParameterChanged(text);
        break;
    case UpdateCode::LayoutChanged:
        ReloadLayout();
        break;
    case UpdateCode::ValueChanged:
        RebuildKeepingDeviceView();
        break;
    case UpdateCode::NavigationChanged:
        GetController().GetNavigationArea().ApplyViewStates(text);
        GetController().UpdateViewState(GetController().GetActiveViewId());
        break;
    case UpdateCode::DownloadFinished:
    case UpdateCode::UploadFinished:
    case UpdateCode::DeviceDataChanged:
        RefreshCurrentView();
        break;
    case UpdateCode::WritingStarted:
    case UpdateCode::WritingProgress:
    case UpdateCode::WritingFinished:
        ShowApplyProgress(code, text);
        break;
    case UpdateCode::DeviceRecords:
    case UpdateCode::HistogramData:
        for (const auto& [id, view] : GetController().GetViews()) {
            if (view->OnNotification(code, text))
                break;
        }
        break;
    default:
        return;
    }
    UpdateOkAndApply();
}

void CEditModel::ShowApplyProgress(UpdateCode code, const std::u16string& text)
{
    CStatusArea& status = GetController().GetStatusArea();
    const auto number = static_cast<std::int32_t>(TextToULong(text));
    if (code == UpdateCode::WritingProgress)
        return status.SetProgressPos(number);
    if (code == UpdateCode::WritingStarted) {
        status.SetProgressRange(0, number);
        status.SetProgressPos(0);
        return status.ShowProgress(true);
    }
    m_isApplying = false;
    status.ShowProgress(false);
    status.SetText({});
    GetController().GetNavigationArea().EnableTree(true);
    RefreshCurrentView();
}

void CEditModel::OnDTMInfo(const std::u16string& text)
{
    const Xml::Document note = Xml::Parse(text).document;
    if (!note)
        return;
    const std::u16string state = CXMLUtilities::GetNodeValue(note, u"//@state");
    if (!state.empty()) {
        OnDeviceState(state);
        GetController().UpdateEnableState();
        RefreshCurrentView();
    }
    if (CXMLUtilities::GetNodeValue(note, u"//@languageChanged") == u"1")
        SetUpUserInterface(m_core.GetLayoutDescription());
}

// The connection

void CEditModel::OnDeviceState(std::u16string_view state)
{
    m_isOnline = state == u"Online";
    if (state == u"CommunicationSet" || !m_hasOpenedSession)
        OpenEditSession();
}

bool CEditModel::NeedsDevice(const CUIEventBase& event) const
{
    if (const auto* const action = dynamic_cast<const CActionEvent*>(&event))
        return action->actionId != NavigationAction && action->actionId != CancelAction && action->actionId != OkAction;
    return dynamic_cast<const CViewActivatedEvent*>(&event) || dynamic_cast<const CValueEvent*>(&event);
}

void CEditModel::OpenEditSession()
{
    // Also connects. While the device doesn't answer, each attempt ends in a state that asks for the next one.
    if (m_connectTimer.isActive())
        return;
    m_hasOpenedSession = true;
    m_connectTimer.start(reconnectPause);
    m_core.ManageEditSession(EditSessionAction::CheckConsistency);
}

void CEditModel::StartConsistencyCheck()
{
    if (!m_consistency.IsNeeded())
        return m_consistency.RestoreView();
    GetController().HideNavigationArea(false);
    GetController().HideToolbarArea(true);
    m_consistency.Expect();
}

// Views

bool CEditModel::OnViewActivated(CViewActivatedEvent& event)
{
    RememberView(event.viewId);
    m_core.CancelParameterReads();
    m_readTimer.stop();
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
    // A value that is typed but not entered counts, too.
    const CApplicationViewBase* const view = GetController().GetActiveView();
    QWidget* const field = QApplication::focusWidget();
    if (view && field && view->isAncestorOf(field))
        field->clearFocus();
    m_core.CancelParameterReads();
    if (m_isRebuilding || !view)
        return true;

    const bool hasErrors = view->HasBlockingInput();
    const bool hasChanges = view->HasApplicableChanges();
    if (hasErrors) {
        const std::u16string_view question = hasChanges
                                                 ? TextKey{u"CUSTOM_VIEW_CHANGE_WITH_INVALID_PARAMETER_MESSAGE"}
                                                 : TextKey{u"CUSTOM_VIEW_CHANGE_WITH_INVALID_PARAMETER_MESSAGE_ONLY"};
        if (Ask(question, Fdt::MessageButtons::OkCancel, Fdt::DefaultButton::Cancel) == Fdt::PressedButton::Cancel)
            event.isChangeAllowed = false;
        else
            DiscardView(event);
    } else if (hasChanges && !m_isApplying) {
        switch (Ask(TextKey{u"CUSTOM_VIEW_CHANGE_MESSAGE"}, Fdt::MessageButtons::YesNoCancel, Fdt::DefaultButton::No)) {
        case Fdt::PressedButton::Yes:
            ApplyEdits();
            break;
        case Fdt::PressedButton::No:
            DiscardView(event);
            break;
        default:
            event.isChangeAllowed = false;
        }
    }
    return true;
}

Fdt::PressedButton CEditModel::Ask(std::u16string_view key, Fdt::MessageButtons buttons,
                                   Fdt::DefaultButton defaultButton) const
{
    const ITextResource& texts = GetContext().texts;
    const std::u16string_view title =
        key.starts_with(u"CUSTOM_") ? TextKey{u"CUSTOM_MSGBOX_TITLE"} : TextKey{u"ONLINEUI_MSGBOX_TITLE"};
    return m_core.Ask(texts.GetText(title), texts.GetText(key), buttons, defaultButton);
}

void CEditModel::DiscardEdits()
{
    m_core.ManageEditSession(EditSessionAction::Cancel);
}

void CEditModel::DiscardView(CViewChangingEvent&)
{
    DiscardEdits();
    // It is built again with fresh values.
    GetController().RemoveView(GetController().GetActiveViewId());
}

void CEditModel::ApplyEdits()
{
    m_isApplying = true;
    GetController().GetNavigationArea().EnableTree(false);
    EnableOkAndApply(false);
    GetController().GetStatusArea().SetText(GetText(TextKey{u"applyModifiedParameters_label"}));
    m_core.ManageEditSession(EditSessionAction::Commit);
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

void CEditModel::RebuildKeepingDeviceView()
{
    const QScopedValueRollback isRebuilding(m_isRebuilding, true);
    const std::int32_t viewId = GetController().GetActiveViewId();
    if (CCustomViewBase::IsCustomViewId(viewId))
        m_keptView = GetController().TakeView(viewId);
    RebuildViews();
    m_keptView.reset();
}

void CEditModel::RebuildViews()
{
    CUIController& controller = GetController();
    if (m_methods.UpdateUI(UpdateCode::ValueChanged, {}))
        return;
    // Without a new layout the old pages stay.
    const std::u16string layout = m_core.GetLayoutDescription();
    if (!Xml::Parse(layout).document)
        return;
    const CUIController::Rebuild rebuild(controller);

    const std::int32_t viewId = controller.GetActiveViewId();
    const CApplicationViewBase* const formerView = controller.GetActiveView();
    const QPoint offset = formerView ? formerView->GetScrollOffset() : QPoint();
    controller.RemoveAllViews();
    SetUpUserInterface(layout);

    CNavigationArea& navigation = controller.GetNavigationArea();
    if (!navigation.SelectByViewId(viewId))
        navigation.Select(navigation.FindItemByTag(u"RootItem"));
    if (CApplicationViewBase* const view = controller.GetView(viewId))
        view->SetScrollOffset(offset);
}

void CEditModel::RestoreUserInterface()
{
    if (m_methods.UpdateUI(UpdateCode::ValueChanged, {}))
        GetController().GetNavigationArea().EnableTree(false);
    else
        SetUpUserInterface(m_core.GetLayoutDescription());
    m_statusTimer.start(statusTextTime);
}

std::unique_ptr<CApplicationViewBase> CEditModel::CreateCustomView(std::int32_t viewId, const Xml::Node& element)
{
    if (m_keptView && m_keptView->GetViewId() == viewId)
        return std::move(m_keptView);
    return CCustomViewBase::Create(viewId, element, GetController(), m_core);
}

CCustomViewBase* CEditModel::GetCurrentCustomView() const
{
    return dynamic_cast<CCustomViewBase*>(GetController().GetActiveView());
}

// What can be used now

bool CEditModel::IsEditAllowed() const
{
    return CEditModelBase::IsEditAllowed() && (m_isOnline || m_methods.IsRunning());
}

void CEditModel::UpdateDataSetState(std::int32_t viewId)
{
    CEditModelBase::UpdateDataSetState(viewId);
    const CApplicationViewBase* const view = GetController().GetActiveView();
    if (!view)
        return;
    if (m_methods.IsRunning())
        m_methods.EnableOkButton(view->GetViewState() != DataState::SemanticError);
    UpdateOkAndApply();
}

void CEditModel::UpdateOkAndApply()
{
    const CApplicationViewBase* const view = GetController().GetActiveView();
    if (!view || m_methods.IsRunning() || m_isApplying)
        return;
    const bool hasErrors = view->HasBlockingInput() && GetController().GetUserLevel() != u"observer";
    EnableOkAndApply(view->HasApplicableChanges() && !hasErrors);
}

void CEditModel::EnableOkAndApply(bool enable)
{
    GetController().GetActionArea().EnableAction(ApplyAction, enable);
    GetController().GetActionArea().EnableAction(OkAction, enable);
}

void CEditModel::EnableToolbarButtons(bool enable)
{
    if (m_methods.IsRunning())
        return;
    GetController().GetToolbarArea().EnableButton(PrintAction, enable);
    GetController().GetToolbarArea().EnableButton(NavigationAction, enable);
}

// The user interface around the views

void CEditModel::SetUpUserInterface(std::u16string_view layout)
{
    CUIController& controller = GetController();
    AddEndActions();
    controller.GetStatusArea().SetDataSource(CStatusArea::DataSource::Device);
    controller.GetStatusArea().SetDirectMode(false);
    ShowDevice(m_core);
    if (const Xml::Document note = Xml::Parse(m_core.GetDTMInfo()).document)
        OnDeviceState(CXMLUtilities::GetNodeValue(note, u"//@state"));
    controller.SetLayoutDescription(layout);
    controller.HideToolbarArea(false);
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
    const ITextResource& texts = GetContext().texts;
    CToolbarArea& toolbar = GetController().GetToolbarArea();
    toolbar.DeleteButton(NavigationAction);
    toolbar.DeleteButton(PrintAction);
    toolbar.AddIconButton(NavigationAction, GetCachedIcon(treeIcon),
                          GetController().IsNavigationAreaHidden() ? CToolbarArea::ButtonType::Unchecked
                                                                   : CToolbarArea::ButtonType::Checked,
                          texts.GetText(TextKey{u"TOOLBAR_SHOW_NAV_TREE"}));
    toolbar.AddIconButton(PrintAction, GetCachedIcon(printIcon), CToolbarArea::ButtonType::Push,
                          texts.GetText(TextKey{u"TOOLBAR_PRINT_UI"}));
}

} // namespace Online
