#include "ui/common/model/MethodProxy.h"

#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Numbers.h"
#include "platform/threads/Clock.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <algorithm>

namespace {

constexpr std::int32_t pageViewId = 999999;
/// The tag of the button that sends a page.
constexpr std::u16string_view okButton = u"ok";
/// By then, the user has seen that another page is there.
constexpr std::chrono::milliseconds timeToLook(700);
/// The empty view that is shown until the first page arrives.
constexpr std::int32_t emptyViewId = 0;

/// Returns whether the action belongs to the user interface rather than to the page.
bool IsOwnAction(std::int32_t actionId)
{
    using enum CEditModelBase::WindowAction;
    constexpr std::int32_t actions[] = {NavigationAction, PrintAction, OkAction, CancelAction, ApplyAction};
    return std::ranges::find(actions, actionId) != std::end(actions);
}

std::u16string GetLayout(const Xml::Document& page)
{
    const Xml::Node layout = page.SelectSingleNode(u"//ApplicationArea");
    return layout ? layout.ToXml() : std::u16string();
}

} // namespace

/// Writes what the user enters into the page, and sends it when he presses one of its buttons.
class CMethodProxy::EventsOfPage : public IUIEventCallback
{
public:
    explicit EventsOfPage(CMethodProxy& proxy) : m_proxy(proxy) {}

    bool OnViewActivated(CViewActivatedEvent& event) override { return event.viewId == pageViewId; }
    bool OnValueEntered(CValueEvent& event) override
    {
        if (event.isValid)
            m_proxy.SetPageValue(event.source.tag, event.value);
        return true;
    }
    bool OnAction(CActionEvent& event) override
    {
        if (IsOwnAction(event.actionId))
            return false;
        if (event.tag != okButton || GetClock().Now() >= m_proxy.m_takesOkFrom)
            m_proxy.SendAnswer(event.tag);
        return true;
    }

private:
    CMethodProxy& m_proxy;
};

void CMethodProxy::Init(CUIController& controller, const CoreAccess& core)
{
    m_controller = &controller;
    m_core = &core;
}

void CMethodProxy::StartMethod(std::u16string_view name)
{
    if (IsRunning())
        return;
    const bool mustWait = CConversions::to_bool(m_core->GetTextProperty(Ui::Property::IsDeviceBusy));
    if (!m_core->RunMethod(name))
        return;
    Begin(State::Method);
    m_controller->ActivateView(emptyViewId);
    if (mustWait)
        m_controller->GetStatusArea().SetText(
            m_controller->GetTextResource().GetText(TextKey{u"procedureWaits_label"}));
}

void CMethodProxy::BeginEditAction()
{
    if (!IsRunning())
        Begin(State::EditAction);
}

void CMethodProxy::CancelMethod()
{
    m_state = State::Idle;
    m_core->CancelMethod();
}

void CMethodProxy::Begin(State state)
{
    m_state = state;
    m_formerView = m_controller->GetActiveViewId();
}

void CMethodProxy::End()
{
    m_state = State::Idle;
    SetPageOpen({});
    m_controller->ActivateView(m_formerView);
    // Not its first field: the user's next key isn't meant for it.
    if (CApplicationViewBase* const view = m_controller->GetActiveView(); view && m_controller->IsInUse())
        view->setFocus();
}

void CMethodProxy::SetPageOpen(std::optional<bool> isOpen)
{
    m_isPageOpen = isOpen;
    m_controller->GetStatusArea().SetText({}); // The method no longer waits for the device.
    m_controller->UpdateEnableState();
}

bool CMethodProxy::UpdateUI(UpdateCode code, const std::u16string& text)
{
    switch (code) {
    case UpdateCode::ValueRefreshed:
        return IsRunning();
    case UpdateCode::EditActionStarted:
        if (m_state == State::EditAction)
            ShowPage(text);
        return true;
    case UpdateCode::EditActionFinished:
        if (m_state == State::EditAction)
            End();
        return true;
    case UpdateCode::MethodPage:
        if (IsRunning())
            ShowPage(text);
        return true;
    case UpdateCode::MethodFinished:
        if (m_state == State::Method)
            End();
        return true;
    case UpdateCode::MethodMenu:
        if (IsRunning())
            m_controller->SetControlData(pageViewId, ReadViewData(text));
        return true;
    default:
        return false;
    }
}

void CMethodProxy::ShowPage(const std::u16string& text)
{
    Xml::Document page = Xml::Parse(text).document;
    if (!page)
        return;
    const std::u16string openLayout = m_isPageOpen.value_or(false) ? GetLayout(m_page) : std::u16string();
    m_page = std::move(page);

    // The page may be one of the device's own views, with values of its own.
    Xml::Node viewId = m_page.SelectSingleNode(u"//@viewId");
    const auto shownView = viewId ? static_cast<std::int32_t>(TextToULong(viewId.Value())) : pageViewId;
    if (viewId)
        viewId.SetValue(PrintNumber(pageViewId));

    const std::u16string description = m_page.DocumentElement().ToXml();
    // During a delay, the text changes each second. The buttons stay, as the user may just be pressing one.
    if (!openLayout.empty() && GetLayout(m_page) == openLayout)
        return m_controller->SetControlData(pageViewId, ReadViewData(description));
    // When a delay ends, the user may just be pressing its "Cancel", and the next page has "OK" in that place.
    m_takesOkFrom = openLayout.empty() ? std::chrono::milliseconds() : GetClock().Now() + timeToLook;
    m_controller->SetLayoutDescription(description);
    m_controller->SetControlData(pageViewId, ReadViewData(description));
    SetPageOpen(true);
    m_controller->ActivateView(pageViewId);
    if (shownView != pageViewId)
        m_controller->SetControlData(pageViewId, m_core->GetViewDataByViewId(shownView));
    if (CApplicationViewBase* const view = m_controller->GetActiveView(); view && m_controller->IsInUse())
        view->FocusFirstField();
}

bool CMethodProxy::HandleEvent(CUIEventBase& event)
{
    if (m_controller->GetActiveViewId() != pageViewId)
        return false;
    EventsOfPage events(*this);
    return event.Dispatch(events);
}

void CMethodProxy::SetPageValue(std::u16string_view tag, std::u16string_view value)
{
    for (Xml::Node element : m_page.SelectNodes(u"//Value")) {
        if (element.GetAttribute(Ui::Attribute::Tag) == tag)
            return element.SetAttribute(Ui::Attribute::Value, value);
    }
}

void CMethodProxy::SendAnswer(std::u16string_view button)
{
    if (Xml::Node clicked = m_page.SelectSingleNode(u"//@clicked"))
        clicked.SetValue(button);
    m_core->SetMethodResponse(m_page.DocumentElement().ToXml());
    SetPageOpen(false);
}

void CMethodProxy::EnableOkButton(bool enable)
{
    ControlData button;
    button.tag = okButton;
    button.enabled = CConversions::bool_to_string(enable);
    m_controller->SetControlData(pageViewId, {button});
}
