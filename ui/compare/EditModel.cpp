#include "ui/compare/EditModel.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/compare/MainView.h"

#include <algorithm>

namespace Compare {

namespace {

constexpr std::int32_t closeAction = 400;

constexpr std::int16_t isOpen = -1;
constexpr std::int16_t isClosed = 0;

} // namespace

CEditModel::CEditModel() : m_consistency(*this) {}

void CEditModel::OnInitialized()
{
    m_core = CoreAccess(GetContext().dtm, DataSetCode::Online, GetContext().progId);
    CUIController& controller = GetController();
    m_consistency.Init(controller, m_core, GetContext().texts);
    controller.HideToolbarArea(true);
    controller.HideNavigationArea(true);
    controller.GetStatusArea().ShowProgress(false);
    controller.AddView(std::make_unique<CMainView>(controller, m_core));
    controller.ActivateView(Ui::Page::ValveTests);
    if (m_consistency.IsNeeded()) {
        m_consistency.Expect();
        m_consistency.Request(CConsistencyUploaderProxy::Requester::User);
    }
    ShowInstance();
    m_core.SetProperty(Ui::Property::SetCompareViewStatus, isOpen);
}

void CEditModel::Shutdown()
{
    // This also ends a running test.
    m_core.SetProperty(Ui::Property::SetCompareViewStatus, isClosed);
    CEditModelBase::Shutdown();
}

bool CEditModel::CanClose()
try {
    const bool canClose = GetMainView().MayClose();
    if (!canClose)
        GetController().GetActionArea().EnableAction(closeAction, true);
    return canClose;
} catch (const ComError&) {
    return true; // The instance has been released, so nobody can be asked.
}

CMainView& CEditModel::GetMainView() const
{
    return static_cast<CMainView&>(*GetController().GetView(Ui::Page::ValveTests));
}

void CEditModel::ShowInstance()
{
    CActionArea& actions = GetController().GetActionArea();
    actions.RemoveAction(closeAction);
    actions.AddActionButton(closeAction, GetContext().texts.GetText(TextKey{u"BUTTON_LABEL_CLOSE"}));
    ShowDevice(m_core);
    if (const Xml::Document note = Xml::Parse(m_core.GetDTMInfo()).document)
        OnDeviceState(CXMLUtilities::GetNodeValue(note, u"//@state"));
}

void CEditModel::OnDeviceReady()
{
    GetMainView().EnableControls(true);
}

void CEditModel::OnDeviceState(std::u16string_view state)
{
    GetMainView().EnableControls(state == u"Online" && !m_consistency.IsNeeded());
    m_consistency.OnDeviceState(state);
}

void CEditModel::ProcessNotification(UpdateCode code, const std::u16string& text)
{
    // Another device may answer the check.
    if (code == UpdateCode::ViewsOutdated && IsBusy())
        SetOutdated(Outdated::Everything);
    if (code == UpdateCode::DeviceExchanged) {
        // Until the next valve is known, nobody can tell which curves are its own.
        GetMainView().EnableControls(false);
        m_consistency.Request(CConsistencyUploaderProxy::Requester::Window);
    }
    if (m_consistency.UpdateUI(code, text) || code != UpdateCode::StatusChanged)
        return;
    const Xml::Document note = Xml::Parse(text).document;
    const std::u16string state = note ? CXMLUtilities::GetNodeValue(note, u"//@state") : std::u16string();
    // A reconnected device is checked first. The view is enabled at the end of the check.
    if (!state.empty() && state != u"Online")
        OnDeviceState(state);
}

bool CEditModel::ProcessEvent(CUIEventBase& event)
{
    const bool isHandled = CEditModelBase::ProcessEvent(event);
    if (isHandled)
        GetMainView().RequestViewData();
    return isHandled;
}

bool CEditModel::OnAction(CActionEvent& event)
{
    if (event.actionId == closeAction) {
        GetController().GetActionArea().EnableAction(closeAction, false);
        RequestClose();
    }
    return true;
}

bool CEditModel::OnViewActivated(CViewActivatedEvent&)
{
    GetMainView().ShowTestParameters();
    return true;
}

bool CEditModel::OnValueEntered(CValueEvent& event)
{
    if (!event.isValid)
        return false;
    const ParsedNumber<std::int32_t> id = ParseNumber<std::int32_t>(event.source.tag);
    if (!id)
        return false;
    const ViewData before = m_core.GetViewData(GetMainView().BuildListOfControls());
    std::u16string refusal = m_core.SetParameterValue(id.value, event.value);
    if (refusal.empty()) {
        // The test uses only values that have been synchronized.
        m_core.SetProperty(Ui::Property::SynchronizeParameter, static_cast<std::uint32_t>(id.value));
        return true;
    }
    event.Refuse(std::move(refusal));
    // The core still has to get the old value back.
    const auto old = std::ranges::find(before, event.source.tag, &ControlData::tag);
    if (old != before.end())
        m_core.SetParameterValue(id.value, old->value.value_or(u""));
    return true;
}

} // namespace Compare
