#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/com/ComError.h"
#include "platform/window/TextSelection.h"
#include "ui/common/controls/ControlBase.h"
#include "ui/common/controls/UIController.h"
#include "ui/common/shell/StatusArea.h"

#include <QPointer>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class CActionArea;
class CApplicationViewBase;
class CIdentificationArea;
class CNavigationArea;
class CToolbarArea;
class Dispatcher;
class ICustomViewFactory;
class IUIEditModel;
class QSplitter;
class QStackedWidget;

/// Connects the views, areas and edit model of a user interface. They know each other only through it.
///
/// It keeps the views and shows one at a time. Areas exist from the first event until the window is deleted. The edit
/// model comes and goes with the session.
class CUIController : public IUIController
{
public:
    /// The widgets of the window, which owns them.
    struct Areas
    {
        CActionArea* action = nullptr;
        CIdentificationArea* identification = nullptr;
        CStatusArea* status = nullptr;
        CToolbarArea* toolbar = nullptr;
        CNavigationArea* navigation = nullptr;
        /// Navigation on the left, the shown view on the right.
        QSplitter* splitter = nullptr;
        QStackedWidget* views = nullptr;
    };

    CUIController(Dispatcher& dispatcher, const ITextResource& texts);
    ~CUIController() override;

    // Views and controls call these.

    bool HandleEvent(CUIEventBase& event) override;
    bool IsEditAllowed() const override;
    bool HasEditRight() const override;
    bool IsPrivateDialogEnabled() const override { return m_isPrivateDialogEnabled; }
    const ITextResource& GetTextResource() const override { return m_texts; }
    void UpdateViewState(std::int32_t viewId) override;
    void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) override;
    void ShowHelpOfActiveView();

    // Views.

    /// Shows the view. Asks the edit model for one that doesn't exist yet. If there is none, the old view stays.
    void ActivateView(std::int32_t viewId);
    /// Returns -1 before the first view is shown.
    std::int32_t GetActiveViewId() const { return m_activeViewId; }
    CApplicationViewBase* GetView(std::int32_t viewId) const;
    CApplicationViewBase* GetActiveView() const { return GetView(m_activeViewId); }
    const std::map<std::int32_t, CApplicationViewBase*>& GetViews() const { return m_views; }
    /// Removes an older view with the same id.
    void AddView(std::unique_ptr<CApplicationViewBase> view);
    /// The view may still be on the stack, so it is deleted in the next turn of the event loop.
    void RemoveView(std::int32_t viewId);
    void RemoveAllViews();
    /// Removes the view and returns it, so that it can be added again. Returns null when there is none.
    std::unique_ptr<CApplicationViewBase> TakeView(std::int32_t viewId);
    void SetControlData(std::int32_t viewId, const ViewData& values);
    void UpdateEnableState();

    /// Keeps a dialog for the pages that show it. Returns false when the id is already in use.
    bool AddDialog(std::int32_t id, std::unique_ptr<CustomDialog> dialog);
    CustomDialog* FindDialog(std::int32_t id) const override;

    /// Rebuilds the navigation and the views.
    void SetLayoutDescription(std::u16string_view description);
    void SetCustomViewFactory(ICustomViewFactory* factory) { m_customViews = factory; }

    /// Stops painting while views are rebuilt. At the end of its life, when the new page has its data, it restores the
    /// focus, and what the user has entered.
    class Rebuild
    {
    public:
        explicit Rebuild(const CUIController& controller);
        ~Rebuild();
        Rebuild(const Rebuild&) = delete;
        Rebuild& operator=(const Rebuild&) = delete;

    private:
        /// A control gets another id in the new page. So it is known by its parameter, and its place among the controls
        /// of that parameter.
        struct Place
        {
            std::u16string tag;
            std::ptrdiff_t index;
        };
        static std::vector<CFdtControlBase*> FindControls(const CApplicationViewBase& view, std::u16string_view tag);
        static Place FindPlace(const CApplicationViewBase& view, CFdtControlBase& control);
        static CFdtControlBase* FindControl(const CApplicationViewBase& view, const Place& place);
        void RestoreFocus(CApplicationViewBase& view) const;

        const CUIController& m_controller;
        const QPointer<QWidget> m_area;
        const QPointer<QWidget> m_focusWidget;
        std::vector<std::pair<Place, CFdtControlBase::KeptEntry>> m_entries;
        std::optional<Place> m_focused;
        /// The place of the widget with the focus among those of its control.
        std::ptrdiff_t m_field = -1;
        std::optional<TextSelection> m_selection;
    };

    // Areas. These calls throw a `ComError` with E_POINTER when the window has been deleted. That can happen even while
    // the user answers a question.

    void SetAreas(const Areas& areas) { m_areas = areas; }
    /// Returns whether the user is in this window. While he writes in another part of the tool, a page that comes up
    /// must not get his keys: they would press its buttons, and the valve would move.
    bool IsInUse() const;
    CActionArea& GetActionArea() const { return Get(m_areas.action); }
    CIdentificationArea& GetIdentificationArea() const { return Get(m_areas.identification); }
    CStatusArea& GetStatusArea() const { return Get(m_areas.status); }
    CToolbarArea& GetToolbarArea() const { return Get(m_areas.toolbar); }
    CNavigationArea& GetNavigationArea() const { return Get(m_areas.navigation); }
    void HideActionArea(bool hide);
    void HideToolbarArea(bool hide);
    void HideStatusArea(bool hide);
    void HideIdentificationArea(bool hide);
    void HideNavigationArea(bool hide);
    bool IsNavigationAreaHidden() const;
    /// Sets the navigation's share of the width. Setting the same share again keeps the user's own position.
    void SetSplitterProportion(double share);
    /// Sets the navigation's width in pixels. It counts while the share is 0. With -1, the bar is in the middle.
    void SetSplitterPosition(std::int32_t position);

    // The session.

    /// Null detaches the model. Events are then ignored.
    void SetEditModel(IUIEditModel* model) { m_editModel = model; }
    /// Shows the state from the attributes of a `DTMInfo` element. Absent and empty attributes change nothing.
    void ApplyDtmInfo(std::u16string_view information);
    /// Passes a notification to the areas, the edit model and the shown view, in this order.
    void UpdateUI(UpdateCode code, const std::u16string& text);
    /// Sets whether all views get notifications, or only the shown one.
    void SetNotifyAllViews(bool notifyAll) { m_notifyAllViews = notifyAll; }
    /// Call it when the window is being deleted. Removes all views and forgets the areas.
    void Shutdown();

    Dispatcher& GetDispatcher() const { return m_dispatcher; }
    bool IsDataSetLocked() const { return m_isDataSetLocked; }
    void SetDataSetLocked(bool isLocked) { m_isDataSetLocked = isLocked; }
    ShownDeviceState GetDeviceState() const { return m_deviceState; }
    /// Returns "observer", for example.
    const std::u16string& GetUserLevel() const { return m_userLevel; }
    /// Sets whether the edit model is asked before the user leaves a view.
    void EnableViewChangingEvent(bool enable) { m_raisesViewChanging = enable; }
    bool IsViewChangingEventEnabled() const { return m_raisesViewChanging; }

private:
    template <typename Area>
    static Area& Get(Area* area)
    {
        return area ? *area : throw ComError(E_POINTER);
    }

    bool ShowView(std::int32_t viewId);
    void ApplySplitterPosition();

    Dispatcher& m_dispatcher;
    const ITextResource& m_texts;
    Areas m_areas;
    IUIEditModel* m_editModel = nullptr;
    ICustomViewFactory* m_customViews = nullptr;
    /// The stack of views owns them.
    std::map<std::int32_t, CApplicationViewBase*> m_views;
    std::map<std::int32_t, std::unique_ptr<CustomDialog>> m_dialogs;
    std::int32_t m_activeViewId = -1;
    double m_splitterShare = 0;
    std::int32_t m_splitterPosition = -1;
    std::u16string m_userLevel;
    ShownDeviceState m_deviceState = ShownDeviceState::Disconnected;
    bool m_isDataSetLocked = false;
    bool m_isPrivateDialogEnabled = false;
    bool m_notifyAllViews = false;
    bool m_raisesViewChanging = false;
};
