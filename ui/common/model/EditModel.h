#pragma once

#include "interfaces/DTMBaseServices.h"
#include "interfaces/UpdateUI.h"
#include "platform/com/ComPtr.h"
#include "ui/common/model/UIEvents.h"

#include <deque>

class CoreAccess;
class CUIController;
class ITextResource;

/// What an edit model works with. All of it outlives the edit model's `Shutdown`.
struct EditModelContext
{
    CUIController& controller;
    const ITextResource& texts;
    /// The instance, which is asked for the interfaces that the model needs.
    ComPtr<IUnknown> dtm;
    /// What the frame calls the control. It is needed to have the control closed.
    std::u16string invokeId;
    /// Also the key by which the core knows the control.
    std::u16string progId;
    std::u16string functionCall;
};

/// Decides what the user's actions mean for the data of the instance. Each user interface has one.
class IUIEditModel
{
public:
    virtual ~IUIEditModel() = default;

    virtual void Init(const EditModelContext& context) = 0;
    /// The user interface stands and knows the model: time to build the views.
    virtual void OnInitialized() = 0;
    /// No call follows.
    virtual void Shutdown() = 0;

    virtual bool HandleEvent(CUIEventBase& event) = 0;
    /// A notification of the core.
    virtual void UpdateUI(UpdateCode code, const std::u16string& text) = 0;

    virtual bool IsEditAllowed() const = 0;
    /// May ask the user.
    virtual bool CanClose() = 0;
    /// A view has a new state.
    virtual void UpdateDataSetState(std::int32_t viewId) = 0;
    virtual void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) = 0;
    virtual void EnableToolbarButtons(bool enable) = 0;
};

/// What the edit models share: each event reaches its handler, and handlers do nothing.
class CEditModelBase : public IUIEditModel, protected IUIEventCallback
{
public:
    void Init(const EditModelContext& context) override;
    void OnInitialized() override {}
    void Shutdown() override;
    bool HandleEvent(CUIEventBase& event) override { return event.Dispatch(*this); }
    void UpdateUI(UpdateCode, const std::u16string&) override {}
    /// Not for an observer, nor when the data set is locked by somebody else.
    bool IsEditAllowed() const override;
    bool CanClose() override { return true; }
    /// Shows the worst state of all views in the status area.
    void UpdateDataSetState(std::int32_t viewId) override;
    void ShowHelp(std::int32_t, std::uint32_t) override {}
    void EnableToolbarButtons(bool) override {}

protected:
    /// The ids of the buttons that the window itself has.
    enum WindowAction : std::int32_t
    {
        NavigationAction = 10,
        PrintAction = 11,
        OkAction = 100,
        CancelAction = 200,
        ApplyAction = 300,
    };

    /// Only between `Init` and `Shutdown`.
    const EditModelContext& GetContext() const { return *m_context; }
    CUIController& GetController() const { return m_context->controller; }
    /// Throws a `ComError` with E_POINTER when the core offers none.
    IDTMBaseServices& GetBaseServices() const;
    /// The text of the core, "##" and the key when there is none.
    std::u16string GetText(std::u16string_view key) const;

    /// Fills the identification area.
    void ShowDevice(const CoreAccess& core) const;
    /// OK, Cancel and Apply, in the user's language. The first and the last can't be used until there are changes.
    void AddEndActions() const;
    /// Has the frame close the control, when the running event has ended.
    void RequestClose() const;
    /// Views that the user hasn't opened for long are removed, and built again when they are asked for.
    void RememberView(std::int32_t viewId);

private:
    std::optional<EditModelContext> m_context;
    ComPtr<IDTMBaseServices> m_baseServices;
    /// The most recent one first.
    std::deque<std::int32_t> m_recentViews;
};
