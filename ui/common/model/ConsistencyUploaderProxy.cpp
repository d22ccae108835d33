/*
 * Sends requests for a device check to the core, spaces them out with a timer, and turns the
 * core's notifications into progress and texts in the status area. A request is first noted in
 * m_owed, then RequestWhatIsOwed passes it on, at once or when the pause ends. The outcome arrives
 * later through UpdateUI, which ends the check, tells the owner when the device is ready, or plans
 * another attempt. Init must come before the other calls, because they use the pointers that it
 * stores.
 */
#include "ui/common/model/ConsistencyUploaderProxy.h"

#include "interfaces/ui/PropertyNames.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/UIController.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

CConsistencyUploaderProxy::CConsistencyUploaderProxy(IConsistencyUploadOwner& owner) : m_owner(owner)
{
    m_pause.setSingleShot(true);
    QObject::connect(&m_pause, &QTimer::timeout, &m_pause, [this] {
        // The timer may fire before this clock has reached the end of the pause, so the rest is
        // waited for.
        if (GetClock().Now() < m_endOfPause)
            return ContinuePause();
        m_controller->GetDispatcher().Post([this] { RequestWhatIsOwed(); });
    });
}

void CConsistencyUploaderProxy::Init(CUIController& controller, const CoreAccess& core, const ITextResource& texts)
{
    m_controller = &controller;
    m_core = &core;
    m_texts = &texts;
}

void CConsistencyUploaderProxy::ShowText(std::u16string_view key) const
{
    m_controller->GetStatusArea().SetText(m_texts->GetText(key));
}

// An empty answer counts as yes, so a property without a value leads to a check.
bool CConsistencyUploaderProxy::IsNeeded() const
{
    const auto isTrue = [this](std::u16string_view property) {
        const std::u16string answer = m_core->GetTextProperty(property);
        return answer.empty() || CConversions::to_bool(answer);
    };
    return isTrue(Ui::Property::IsIdentityCheckNeeded) || isTrue(Ui::Property::IsConsistencyUploadNeeded);
}

void CConsistencyUploaderProxy::Request(Requester requester)
{
    // User is the greater value, so a window's request can't displace the user's. Requests made
    // during a pause merge into one, which goes out when the pause ends.
    m_owed = std::max(m_owed.value_or(requester), requester);
    if (!m_pause.isActive())
        RequestWhatIsOwed();
}

void CConsistencyUploaderProxy::OnDeviceState(std::u16string_view state)
{
    if (state == u"CommunicationSet" || state == u"Aborted")
        Request(Requester::Window);
}

// Starts the pause anew, so that the next attempt comes five seconds after this result and not
// after the last request.
void CConsistencyUploaderProxy::RequestLater()
{
    m_owed = Requester::Window;
    StartPause();
}

void CConsistencyUploaderProxy::StartPause()
{
    m_endOfPause = GetClock().Now() + 5s;
    ContinuePause();
}

void CConsistencyUploaderProxy::ContinuePause()
{
    m_pause.start(std::max(GetClock().BlockingTime(m_endOfPause), 0ms));
}

// When nobody waits, no new pause starts and the timer rests. A window's request is dropped if no
// check is needed, but the user's goes to the core regardless.
void CConsistencyUploaderProxy::RequestWhatIsOwed()
{
    const std::optional<Requester> requester = std::exchange(m_owed, std::nullopt);
    if (!requester || (requester == Requester::Window && !IsNeeded()))
        return;
    // Starts before the call, so that a refused request, which is put back into m_owed, is found
    // by the timer and tried again about five seconds later.
    StartPause();
    const bool isAccepted = m_core->ManageEditSession(
        EditSessionAction::CheckConsistency, requester == Requester::Window ? RepeatedCheck : std::u16string_view());
    if (!isAccepted)
        m_owed = requester; // The core has too much to do.
}

void CConsistencyUploaderProxy::Expect()
{
    if (!IsIdle())
        return;
    m_isAwaited = true;
    ShowText(TextKey{u"ONLINE_CONSISTENCY_LOADING"});
}

void CConsistencyUploaderProxy::Begin(std::u16string_view textKey)
{
    m_isRunning = true;
    m_controller->GetStatusArea().ShowProgress(true);
    m_controller->GetStatusArea().SetProgressPos(0);
    ShowText(textKey);
}

bool CConsistencyUploaderProxy::UpdateUI(UpdateCode code, const std::u16string& text)
{
    CStatusArea& status = m_controller->GetStatusArea();
    switch (code) {
    case UpdateCode::ConsistencyCheckStarted:
        status.SetProgressRange(0, 100);
        Begin(TextKey{u"ONLINE_CONSISTENCY_START"});
        return true;
    case UpdateCode::ConsistencyCheckProgress:
        // Set here too, so that a check counts as running even if its start wasn't reported.
        m_isRunning = true;
        status.SetProgressPos(static_cast<std::int32_t>(TextToULong(text)));
        ShowText(TextKey{u"ONLINE_CONSISTENCY_INPROGRESS"});
        return true;
    case UpdateCode::ConsistencyCheckFinished:
        OnUploadEnded(text);
        return true;
    case UpdateCode::IdentityCheckStarted:
        Begin(TextKey{u"ONLINE_CHECKING_IDENTITY_START"});
        return true;
    case UpdateCode::IdentityCheckFinished:
        // The text "2" is the one result that takes the failure path. Another text, even an empty
        // one, counts as the expected device.
        OnIdentityCheckEnded(text != u"2");
        return true;
    default:
        return false;
    }
}

void CConsistencyUploaderProxy::OnIdentityCheckEnded(bool isExpected)
{
    // A window that waits for nothing stays as it is, so that the user isn't disturbed every few seconds.
    if (!IsIdle()) {
        m_controller->GetStatusArea().SetProgressPos(100);
        ShowText(isExpected ? TextKey{u"ONLINE_CHECKING_IDENTITY_END"} : TextKey{u"ONLINE_CONSISTENCY_FAILURE"});
        Finish();
    }
    // The user may have asked for the device meanwhile. It is there now, or he has just been told that it isn't.
    m_owed.reset();
    // The right device isn't enough while its data still have to be read. In that case the window
    // asks again after the pause.
    if (isExpected && !IsNeeded())
        m_owner.OnDeviceReady();
    else
        RequestLater();
}

// A result other than these two just ends the check. The owner hears of a success while IsRunning
// may still be true, as Finish comes last.
void CConsistencyUploaderProxy::OnUploadEnded(const std::u16string& result)
{
    if (result == u"success") {
        ShowText(TextKey{u"ONLINE_CONSISTENCY_SUCCESS"});
        m_owner.OnDeviceReady();
    } else if (result == u"error") {
        ShowText(TextKey{u"ONLINE_CONSISTENCY_FAILURE"});
        ReportFailure();
    }
    Finish();
}

void CConsistencyUploaderProxy::ReportFailure() const
{
    // The check must end even if showing the message fails.
    try {
        const std::u16string message = m_texts->GetText(TextKey{u"ERROR_CREATING_ONLINE_CONSISTENCY"});
        // The core's answer decides whether the message appears.
        if (m_core->ManageEditSession(EditSessionAction::ReportUploadFailure, message))
            m_core->ShowMessage(Fdt::MessageType::Exclamation, m_texts->GetText(TextKey{u"ONLINEUI_MSGBOX_TITLE"}),
                                message);
    } catch (...) {
        LogCurrentException(u"");
    }
}

void CConsistencyUploaderProxy::Finish()
{
    // Cleared before RestoreView, so that the owner finds the proxy idle when it is called back.
    m_isAwaited = false;
    m_isRunning = false;
    m_controller->GetStatusArea().ShowProgress(false);
    m_controller->GetStatusArea().ClearTextSoon();
    RestoreView();
}

void CConsistencyUploaderProxy::RestoreView()
{
    m_owner.RestoreUserInterface();
    CNavigationArea& navigation = m_controller->GetNavigationArea();
    // Falls back to the first item if the view doesn't exist or can't be selected in the
    // navigation.
    if (!m_controller->GetView(m_viewToRestore) || !navigation.SelectByViewId(m_viewToRestore))
        navigation.Select(navigation.GetFirstItem());
}
