#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/xml/Document.h"
#include "ui/common/model/UIEvents.h"

#include <string>
#include <string_view>

class CoreAccess;
class CUIController;
class IUIEditModel;

/// The user interface's side of a device method: shows its pages, and sends back what the user has entered.
///
/// While a method runs, its page stands in place of the views, and nothing else can be used. The core also runs edit
/// actions of its own, after a value has changed; they lock the user interface in the same way.
class CMethodProxy
{
public:
    /// All of them outlive the proxy's use.
    void Init(CUIController& controller, const CoreAccess& core, IUIEditModel& editModel);

    bool IsRunning() const { return m_state != State::Idle; }

    /// Does nothing while another method runs.
    void StartMethod(std::u16string_view name);
    /// The core has started an edit action.
    void BeginEditAction();
    /// The user interface is about to go. It isn't unlocked any more.
    void CancelMethod();

    // Whether the notification or event was for the method; the edit model deals with all others.
    bool UpdateUI(UpdateCode code, const std::u16string& text);
    bool HandleEvent(CUIEventBase& event);

    /// A page with a wrong entry can't be confirmed.
    void EnableOkButton(bool enable);

private:
    enum class State
    {
        Idle,
        Method,
        EditAction,
    };
    /// What the edit model wanted to do while the page was shown.
    enum class OwedRefresh
    {
        None,
        Layout,
        AllViews,
    };
    class EventsOfPage;

    void Lock(State state);
    void Unlock();
    void ShowPage(const std::u16string& text);
    void SetPageValue(std::u16string_view tag, std::u16string_view value);
    void SendAnswer(std::u16string_view button);
    void Owe(OwedRefresh refresh);

    CUIController* m_controller = nullptr;
    const CoreAccess* m_core = nullptr;
    IUIEditModel* m_editModel = nullptr;
    State m_state = State::Idle;
    OwedRefresh m_owedRefresh = OwedRefresh::None;
    Xml::Document m_page;
    std::int32_t m_formerView = -1;
    std::u16string m_formerUserLevel;
};
