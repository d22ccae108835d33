#pragma once

#include <cstdint>
#include <optional>
#include <string>

class IUIEventCallback;

/// Tells the edit model what the user has done in a control or an area.
///
/// It exists for one call, on the stack of the code that raises it. The handler can answer through it.
class CUIEventBase
{
public:
    virtual ~CUIEventBase() = default;
    /// Calls the handler for this kind of event. Returns whether the handler dealt with it.
    virtual bool Dispatch(IUIEventCallback& callback) = 0;

    /// Called by a handler to refuse the event.
    void Refuse(std::u16string reason) { m_refusal = std::move(reason); }
    bool IsRefused() const { return m_refusal.has_value(); }
    std::u16string GetErrorText() const { return m_refusal.value_or(u""); }

private:
    std::optional<std::u16string> m_refusal;
};

/// A button was pressed.
struct CActionEvent : CUIEventBase
{
    explicit CActionEvent(std::int32_t id, std::u16string buttonTag = {}) : actionId(id), tag(std::move(buttonTag)) {}
    bool Dispatch(IUIEventCallback& callback) override;

    /// The state of a check button. All other buttons have 2.
    enum class State
    {
        Checked = 0,
        Unchecked = 1,
        None = 2,
    };

    std::int32_t actionId;
    State state = State::None;
    std::u16string tag;
};

struct CViewActivatedEvent : CUIEventBase
{
    explicit CViewActivatedEvent(std::int32_t id) : viewId(id) {}
    bool Dispatch(IUIEventCallback& callback) override;

    std::int32_t viewId;
};

/// Asks for a view that doesn't exist yet.
struct CViewRequestEvent : CUIEventBase
{
    explicit CViewRequestEvent(std::int32_t id) : viewId(id) {}
    bool Dispatch(IUIEventCallback& callback) override;

    std::int32_t viewId;
};

/// The user is about to leave a view. The ids are -1 where there is no view.
struct CViewChangingEvent : CUIEventBase
{
    CViewChangingEvent(std::int32_t oldView, std::int32_t newView) : oldViewId(oldView), newViewId(newView) {}
    bool Dispatch(IUIEventCallback& callback) override;

    std::int32_t oldViewId;
    std::int32_t newViewId;
    bool isChangeAllowed = true;
};

/// A pane of the status area was clicked.
struct CStatusAreaEvent : CUIEventBase
{
    CStatusAreaEvent(std::int32_t pane, std::int32_t shownValue) : itemId(pane), value(shownValue) {}
    bool Dispatch(IUIEventCallback& callback) override;

    std::int32_t itemId;
    std::int32_t value;
};

/// The control that a new value comes from.
struct ValueSource
{
    std::int32_t viewId = 0;
    std::int32_t controlId = 0;
    std::u16string tag;
    /// The control is on a page of the device but shows a value of the stored data set.
    bool showInstanceDatasetIcon = false;
};

/// The user has entered a value, which is written as the core writes it.
struct CValueEvent : CUIEventBase
{
    CValueEvent(ValueSource from, std::u16string newValue, bool isAccepted = true)
        : source(std::move(from)), value(std::move(newValue)), isValid(isAccepted)
    {
    }
    bool Dispatch(IUIEventCallback& callback) override;

    ValueSource source;
    std::u16string value;
    /// The control's validator accepts the value.
    bool isValid;
};

/// One handler for each kind of event. Each returns whether it dealt with the event.
class IUIEventCallback
{
public:
    virtual ~IUIEventCallback() = default;

    virtual bool OnAction(CActionEvent&) { return false; }
    virtual bool OnViewActivated(CViewActivatedEvent&) { return false; }
    virtual bool OnViewRequest(CViewRequestEvent&) { return false; }
    virtual bool OnValueEntered(CValueEvent&) { return false; }
    virtual bool OnStatusAreaEvent(CStatusAreaEvent&) { return false; }
    virtual bool OnViewChanging(CViewChangingEvent&) { return false; }
};
