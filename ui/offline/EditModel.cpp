#include "ui/offline/EditModel.h"

#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/IconCache.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

namespace Offline {

void CEditModel::OnInitialized()
{
    m_core = CoreAccess(GetContext().dtm, DataSetCode::Offline, GetContext().progId);
    CUIController& controller = GetController();
    m_methods.Init(controller, m_core);
    controller.GetNavigationArea().SetIconMode(CNavigationArea::IconMode::Reported);
    constexpr std::int32_t wrongValueIcon = 30;
    controller.GetNavigationArea().AddStateIcon(DataState::ModifiedAndWrong, wrongValueIcon);
    controller.GetToolbarArea().AddIconButton(PrintAction, GetCachedIcon(202), CToolbarArea::ButtonType::Push,
                                              GetText(TextKey{u"TOOLBAR_PRINT_UI"}));
    RebuildViews();
    controller.EnableViewChangingEvent(true);
    m_core.ManageEditSession(EditSessionAction::CheckConsistency);
    controller.UpdateViewState(controller.GetActiveViewId());
    controller.HideNavigationArea(true);
}

void CEditModel::Shutdown()
{
    if (m_methods.IsRunning())
        m_methods.CancelMethod();
    // The frame may close the window without asking. Unsaved changes must not be stored together with later ones.
    m_core.ManageEditSession(EditSessionAction::Cancel);
    m_core = {};
    CEditModelBase::Shutdown();
}

// Events

bool CEditModel::ProcessEvent(CUIEventBase& event)
{
    if (m_methods.HandleEvent(event))
        return true;
    const bool isHandled = CEditModelBase::ProcessEvent(event);
    if (isHandled && !dynamic_cast<const CViewRequestEvent*>(&event))
        RefreshView(GetController().GetActiveViewId());
    return isHandled;
}

bool CEditModel::OnAction(CActionEvent& event)
{
    switch (event.actionId) {
    case NavigationAction:
        GetController().HideNavigationArea(event.state != CActionEvent::State::Checked);
        break;
    case PrintAction:
        m_core.SetProperty(Ui::Property::PrintRequest, OfflineFunction);
        break;
    case OkAction:
        if (m_methods.IsRunning()) {
            Refuse(TextKey{u"OFFLINEUI_CANNOT_APPLY_CLOSE_UI"});
        } else {
            ApplyChanges();
            CloseBy(OkAction);
        }
        break;
    case CancelAction:
        m_core.ManageEditSession(EditSessionAction::Cancel);
        // The frame may keep the window open.
        if (CApplicationViewBase* const view = GetController().GetActiveView())
            view->GiveUpEntries();
        CloseBy(CancelAction);
        break;
    case ApplyAction:
        if (m_methods.IsRunning())
            Refuse(TextKey{u"OFFLINEUI_CANNOT_APPLY_DATA"});
        else
            ApplyChanges();
        break;
    default:
        m_methods.StartMethod(event.tag);
    }
    return true;
}

bool CEditModel::OnViewActivated(CViewActivatedEvent& event)
{
    RememberView(event.viewId);
    return true;
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event)
{
    GetController().SetLayoutDescription(m_core.GetViewLayoutDescription(event.viewId));
    return true;
}

bool CEditModel::OnViewChanging(CViewChangingEvent& event)
{
    if (event.newViewId == GetController().GetActiveViewId() || !IsBlocked())
        return true;
    event.isChangeAllowed = Ask(TextKey{u"CUSTOM_VIEW_CHANGE_WITH_INVALID_PARAMETER_MESSAGE_ONLY"},
                                Fdt::MessageButtons::OkCancel, Fdt::DefaultButton::Cancel) == Fdt::PressedButton::Ok;
    if (CApplicationViewBase* const view = GetController().GetActiveView(); view && event.isChangeAllowed)
        view->GiveUpEntries();
    return true;
}

// Values

bool CEditModel::OnValueEntered(CValueEvent& event)
{
    if (!event.isValid)
        return true;
    std::u16string refusal = m_core.SetParameterValue(CConversions::to_long(event.source.tag), event.value);
    if (!refusal.empty())
        event.Refuse(std::move(refusal));
    return true;
}

void CEditModel::RefreshView(std::int32_t viewId)
{
    if (const CApplicationViewBase* const view = GetController().GetView(viewId))
        GetController().SetControlData(viewId, m_core.GetViewData(view->BuildListOfControls()));
}

// Views

void CEditModel::RebuildViews()
{
    CUIController& controller = GetController();
    const CUIController::Rebuild rebuild(controller);
    ShowDevice(m_core);
    AddEndActions();
    controller.GetStatusArea().SetDataSource(controller.IsDataSetLocked() ? CStatusArea::DataSource::DataSet
                                                                          : CStatusArea::DataSource::LockedDataSet);
    const std::u16string layout = m_core.GetLayoutDescription();
    if (!Xml::Parse(layout).document)
        return;
    const std::int32_t viewId = controller.GetActiveViewId();
    controller.RemoveAllViews();
    controller.SetLayoutDescription(layout);
    CNavigationArea& navigation = controller.GetNavigationArea();
    UpdateNavigationStates();
    navigation.ExpandAll();
    if (!navigation.SelectByViewId(viewId))
        navigation.Select(navigation.FindItemByTag(u"RootItem"));
    controller.SetSplitterProportion(0.25);
}

void CEditModel::UpdateNavigationStates()
{
    GetController().GetNavigationArea().ApplyViewStates(m_core.GetTextProperty(Ui::Property::OfflineUIIcons));
}

void CEditModel::Refresh(Outdated outdated)
{
    if (outdated == Outdated::ShownView)
        ReloadActiveView();
    else
        RebuildViews();
}

void CEditModel::ReloadActiveView()
{
    const CUIController::Rebuild rebuild(GetController());
    const std::int32_t viewId = GetController().GetActiveViewId();
    GetController().SetLayoutDescription(m_core.GetViewLayoutDescription(viewId));
    GetController().ActivateView(viewId);
}

// Notifications

void CEditModel::UpdateUI(UpdateCode code, const std::u16string& text)
{
    CEditModelBase::UpdateUI(code, text);
    GetController().UpdateViewState(GetController().GetActiveViewId());
}

void CEditModel::ProcessNotification(UpdateCode code, const std::u16string& text)
{
    if (m_methods.UpdateUI(code, text))
        return;
    switch (code) {
    case UpdateCode::StatusChanged:
        if (const Xml::Document note = Xml::Parse(text).document;
            note && CXMLUtilities::GetNodeValue(note, u"/DTMInfo/@languageChanged") == u"1")
            SetOutdated(Outdated::AllViews);
        break;
    case UpdateCode::ValueRefreshed:
        // The tool may store other values while the window is open.
        if (!m_isTransferring)
            RefreshView(GetController().GetActiveViewId());
        break;
    case UpdateCode::LayoutChanged:
        SetOutdated(Outdated::ShownView);
        break;
    case UpdateCode::ViewsOutdated:
        SetOutdated(Outdated::AllViews);
        break;
    case UpdateCode::NavigationChanged:
        GetController().GetNavigationArea().ApplyViewStates(text);
        break;
    case UpdateCode::DownloadStarted:
    case UpdateCode::UploadStarted:
        SetTransferring(true);
        break;
    case UpdateCode::DownloadFinished:
        SetTransferring(false);
        SetOutdated(Outdated::ShownView);
        break;
    case UpdateCode::UploadFinished:
        SetTransferring(false);
        SetOutdated(Outdated::AllViews);
        break;
    default:
        break;
    }
}

void CEditModel::SetTransferring(bool isTransferring)
{
    m_isTransferring = isTransferring;
    GetController().UpdateEnableState();
}

bool CEditModel::IsEditAllowed() const
{
    if (const std::optional<bool> onPage = m_methods.IsEditAllowed())
        return *onPage && GetController().IsDataSetLocked();
    return !m_isTransferring && CEditModelBase::IsEditAllowed();
}

void CEditModel::UpdateAreas()
{
    CEditModelBase::UpdateAreas();
    CUIController& controller = GetController();
    // The page knows of a change at once, the navigation only after the next notification.
    const CApplicationViewBase* const view = controller.GetActiveView();
    const bool canApply =
        !IsBusy() && !IsBlocked() && controller.GetUserLevel() != u"observer" && view && view->HasApplicableChanges();
    controller.GetActionArea().EnableAction(OkAction, canApply);
    controller.GetActionArea().EnableAction(ApplyAction, canApply);
    controller.GetActionArea().EnableAction(CancelAction, !IsBusy());
    controller.GetNavigationArea().EnableTree(!m_methods.IsRunning());
    controller.HideToolbarArea(m_methods.IsRunning());
    controller.GetToolbarArea().EnableButton(PrintAction, !m_isTransferring);
}

// The end of the edits

bool CEditModel::IsBlocked() const
{
    const CApplicationViewBase* const view = GetController().GetActiveView();
    return view && view->HasBlockingInput();
}

void CEditModel::ApplyChanges()
{
    m_core.ManageEditSession(EditSessionAction::Commit);
    RebuildViews();
    GetController().UpdateViewState(GetController().GetActiveViewId());
}

bool CEditModel::CanClose()
try {
    if (m_methods.IsRunning()) {
        Refuse(TextKey{u"OFFLINEUI_CANNOT_CLOSE_UI"});
        return false;
    }
    return (GetClosedBy() == CancelAction && !IsBlocked()) || EndEdits();
} catch (const ComError&) {
    return true; // The instance has been released, so nobody can be asked.
}

bool CEditModel::EndEdits()
{
    // The notification about the last change may not have arrived yet.
    UpdateNavigationStates();
    auto answer = Fdt::PressedButton::No;
    const DataState state = GetController().GetNavigationArea().GetMaxState();
    if (IsBlocked() || state == DataState::ModifiedAndWrong)
        answer = Ask(TextKey{u"OFFLINE_UI_CLOSE_WITH_INVALID_AND_VALID_MODIFICATIONS"}, Fdt::MessageButtons::OkCancel,
                     Fdt::DefaultButton::Cancel);
    else if (state == DataState::Modified)
        answer = Ask(TextKey{u"OFFLINE_UI_CLOSE_WITH_VALID_MODIFICATIONS"}, Fdt::MessageButtons::YesNoCancel,
                     Fdt::DefaultButton::No);

    switch (answer) {
    case Fdt::PressedButton::Yes:
        m_core.ManageEditSession(EditSessionAction::Commit);
        return m_core.GetProperty(Ui::Property::HasUnappliedChanges) != Variant(true);
    case Fdt::PressedButton::No:
    case Fdt::PressedButton::Ok:
        m_core.ManageEditSession(EditSessionAction::Cancel);
        return true;
    default:
        return false;
    }
}

void CEditModel::Refuse(std::u16string_view key)
{
    m_core.ShowMessage(Fdt::MessageType::Information, GetText(TextKey{u"OFFLINEUI_MSGBOX_TITLE"}), GetText(key));
}

Fdt::PressedButton CEditModel::Ask(std::u16string_view key, Fdt::MessageButtons buttons,
                                   Fdt::DefaultButton defaultButton)
{
    return m_core.Ask(GetText(TextKey{u"OFFLINEUI_MSGBOX_TITLE"}), GetText(key), buttons, defaultButton);
}

} // namespace Offline
