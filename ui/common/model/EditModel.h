#pragma once

#include "interfaces/DTMBaseServices.h"
#include "ui/common/controls/UIEvents.h"
#include "ui/common/shell/UIEditModel.h"

#include <algorithm>
#include <deque>
#include <optional>

class CoreAccess;

/// The common part of all edit models. It passes each event to its handler. By default, handlers do nothing.
///
/// Handlers never enable anything. After each event and notification, `UpdateAreas` works out what can be used now.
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
    bool HandleEvent(CUIEventBase& event) override;
    void UpdateUI(UpdateCode code, const std::u16string& text) override;
    /// Returns false for observers, and while somebody else has locked the data set.
    bool IsEditAllowed() const override;
    bool HasEditRight() const override { return IsEditAllowed(); }
    bool CanClose() override { return true; }
    void UpdateDataSetState(std::int32_t) override { UpdateAreas(); }
    void ShowHelp(std::int32_t, std::uint32_t) override {}

protected:
    /// What has to be built anew. Each includes those before it.
    enum class Outdated
    {
        Nothing,
        ShownView,
        /// A shown view of the device keeps its data, such as its curves.
        AllViews,
        Everything,
    };
    /// The views are refreshed as soon as nothing keeps them busy.
    void SetOutdated(Outdated outdated) { m_outdated = std::max(m_outdated, outdated); }

    virtual bool ProcessEvent(CUIEventBase& event) { return event.Dispatch(*this); }
    virtual void ProcessNotification(UpdateCode, const std::u16string&) {}
    /// Returns whether views must stay as they are, because of a running method, for example.
    virtual bool IsBusy() const { return false; }
    virtual void Refresh(Outdated) {}
    /// Shows the worst state of all views in the status area. Derived classes also enable the navigation, the toolbar
    /// and the buttons as far as they can be used now.
    virtual void UpdateAreas();

    /// Only between `Init` and `Shutdown`.
    const EditModelContext& GetContext() const { return *m_context; }
    CUIController& GetController() const { return m_context->controller; }
    /// Throws a `ComError` with E_POINTER when the core offers none.
    IDTMBaseServices& GetBaseServices() const;
    /// Returns the core's text for the key, or "##" and the key when there is none.
    std::u16string GetText(std::u16string_view key) const;

    /// Fills the identification area.
    void ShowDevice(const CoreAccess& core) const;
    /// Adds OK, Cancel and Apply.
    void AddEndActions() const;
    /// Asks the frame to close the control once the current event has ended.
    void RequestClose() const;
    /// Does the same because the user has pressed OK or Cancel.
    void CloseBy(WindowAction button);
    /// Returns the button with which the user has closed the window, so that he needn't be asked again. The frame may
    /// keep the window open. Once he goes on there, this returns nothing.
    std::optional<WindowAction> GetClosedBy() const { return m_closedBy; }
    /// Notes that the view was opened. Removes old views when there are many. They are rebuilt when needed.
    void RememberView(std::int32_t viewId);

private:
    std::optional<EditModelContext> m_context;
    ComPtr<IDTMBaseServices> m_baseServices;
    Outdated m_outdated = Outdated::Nothing;
    std::optional<WindowAction> m_closedBy;
    /// The most recent one first.
    std::deque<std::int32_t> m_recentViews;
};
