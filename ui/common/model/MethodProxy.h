#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/xml/Document.h"
#include "ui/common/controls/UIEvents.h"

#include <string>
#include <string_view>

class CoreAccess;
class CUIController;
class IUIEditModel;

/// The user interface's side of a device method: shows its pages, and sends back what the user has entered.
///
/// While a method runs, its page replaces the views, and nothing else can be used. The core also runs edit
/// actions of its own, after a value has changed; they lock the user interface in the same way.
class CMethodProxy
{
public:
    /// All three must outlive the proxy.
    void Init(CUIController& controller, const CoreAccess& core, IUIEditModel& editModel);

    bool IsRunning() const { return m_state != State::Idle; }

    /// Does nothing while another method runs.
    void StartMethod(std::u16string_view name);
    /// Call it when the core has started an edit action.
    void BeginEditAction();
    /// Call it before the user interface closes. It then stays locked.
    void CancelMethod();

    // Both return whether they have dealt with the notification or event. The edit model deals with all others.
    bool UpdateUI(UpdateCode code, const std::u16string& text);
    bool HandleEvent(CUIEventBase& event);

    /// Call it with false while the page has a wrong entry.
    void EnableOkButton(bool enable);

private:
    enum class State
    {
        Idle,
        Method,
        EditAction,
    };
    /// What has to be refreshed once the page is gone.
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
