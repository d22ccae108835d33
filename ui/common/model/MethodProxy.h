#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/xml/Document.h"
#include "ui/common/controls/UIEvents.h"

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

class CoreAccess;
class CUIController;

/// The user interface's side of a device method: shows its pages, and sends back what the user has entered.
///
/// While a method runs, its page replaces the views, and nothing else can be used. The core also runs edit
/// actions of its own, after a value has changed; the same goes for them.
class CMethodProxy
{
public:
    /// Both must outlive the proxy.
    void Init(CUIController& controller, const CoreAccess& core);

    bool IsRunning() const { return m_state != State::Idle; }
    /// Returns whether the user can fill in the method's page, whatever his level. Nothing when there is no page.
    std::optional<bool> IsEditAllowed() const { return m_isPageOpen; }

    /// Does nothing while another method runs.
    void StartMethod(std::u16string_view name);
    /// Call it when the core has started an edit action.
    void BeginEditAction();
    /// Call it before the user interface closes.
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
    class EventsOfPage;

    void Begin(State state);
    void End();
    void SetPageOpen(std::optional<bool> isOpen);
    void ShowPage(const std::u16string& text);
    void SetPageValue(std::u16string_view tag, std::u16string_view value);
    void SendAnswer(std::u16string_view button);

    CUIController* m_controller = nullptr;
    const CoreAccess* m_core = nullptr;
    State m_state = State::Idle;
    Xml::Document m_page;
    /// False once the user has answered the page.
    std::optional<bool> m_isPageOpen;
    std::chrono::milliseconds m_takesOkFrom{};
    std::int32_t m_formerView = -1;
};
