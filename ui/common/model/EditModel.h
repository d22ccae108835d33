#pragma once

#include "interfaces/DTMBaseServices.h"
#include "interfaces/UpdateUI.h"
#include "platform/com/ComPtr.h"
#include "ui/common/model/UIEvents.h"

#include <deque>

class CoreAccess;
class CUIController;
class ITextResource;

/// What an edit model works with. All of it stays valid until `Shutdown` has returned.
struct EditModelContext
{
    CUIController& controller;
    const ITextResource& texts;
    ComPtr<IUnknown> dtm;
    /// The frame's id for the control. The frame needs it to close the control.
    std::u16string invokeId;
    /// The core also uses it to identify the control.
    std::u16string progId;
    std::u16string functionCall;
};

/// Turns the user's actions into changes to the instance's data. Each user interface has its own.
class IUIEditModel
{
public:
    virtual ~IUIEditModel() = default;

    virtual void Init(const EditModelContext& context) = 0;
    /// Called when the user interface is ready. The model builds its views here.
    virtual void OnInitialized() = 0;
    /// The last call to the model.
    virtual void Shutdown() = 0;

    virtual bool HandleEvent(CUIEventBase& event) = 0;
    /// Called for each notification from the core.
    virtual void UpdateUI(UpdateCode code, const std::u16string& text) = 0;

    virtual bool IsEditAllowed() const = 0;
    /// Returns whether the window may close. May ask the user.
    virtual bool CanClose() = 0;
    /// Called when the state of a view has changed.
    virtual void UpdateDataSetState(std::int32_t viewId) = 0;
    virtual void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) = 0;
    virtual void EnableToolbarButtons(bool enable) = 0;
};

/// The common part of all edit models. It passes each event to its handler. By default, handlers do nothing.
class CEditModelBase : public IUIEditModel, protected IUIEventCallback
{
public:
    /// The ids of the buttons that the window itself has.
    enum WindowAction : std::int32_t
    {
        NavigationAction = 10,
        PrintAction = 11,
        OkAction = 100,
        CancelAction = 200,
        ApplyAction = 300,
    };

    void Init(const EditModelContext& context) override;
    void OnInitialized() override {}
    void Shutdown() override;
    bool HandleEvent(CUIEventBase& event) override { return event.Dispatch(*this); }
    void UpdateUI(UpdateCode, const std::u16string&) override {}
    /// Returns false for observers, and while somebody else has locked the data set.
    bool IsEditAllowed() const override;
    bool CanClose() override { return true; }
    /// Shows the worst state of all views in the status area.
    void UpdateDataSetState(std::int32_t viewId) override;
    void ShowHelp(std::int32_t, std::uint32_t) override {}
    void EnableToolbarButtons(bool) override {}

protected:
    /// Only between `Init` and `Shutdown`.
    const EditModelContext& GetContext() const { return *m_context; }
    CUIController& GetController() const { return m_context->controller; }
    /// Throws a `ComError` with E_POINTER when the core offers none.
    IDTMBaseServices& GetBaseServices() const;
    /// Returns the core's text for the key, or "##" and the key when there is none.
    std::u16string GetText(std::u16string_view key) const;

    /// Fills the identification area.
    void ShowDevice(const CoreAccess& core) const;
    /// Adds OK, Cancel and Apply. OK and Apply are disabled until there are changes.
    void AddEndActions() const;
    /// Asks the frame to close the control once the current event has ended.
    void RequestClose() const;
    /// Notes that the view was opened. Removes old views when there are many. They are rebuilt when needed.
    void RememberView(std::int32_t viewId);

private:
    std::optional<EditModelContext> m_context;
    ComPtr<IDTMBaseServices> m_baseServices;
    /// The most recent one first.
    std::deque<std::int32_t> m_recentViews;
};
