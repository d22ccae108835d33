#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/com/ComError.h"
#include "ui/common/shell/StatusArea.h"
#include "ui/common/shell/UIController.h"

#include <QPointer>
#include <map>
#include <memory>
#include <optional>
#include <string>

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

/// Brings views, areas and edit model of one user interface together; they know each other only through it.
///
/// It keeps the views and shows one at a time. Areas are there from the first event until the window goes; the edit
/// model comes and goes with the session.
class CUIController : public IUIController
{
public:
    /// The widgets that the body has made, and owns.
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

    // What views and controls call.

    bool HandleEvent(CUIEventBase& event) override;
    bool IsEditAllowed() const override;
    bool IsPrivateDialogEnabled() const override { return m_isPrivateDialogEnabled; }
    const ITextResource& GetTextResource() const override { return m_texts; }
    void UpdateViewState(std::int32_t viewId) override;
    void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) override;
    void ShowHelpOfActiveView();

    // Views.

    /// Shows the view. One that doesn't exist yet is asked of the edit model; without it the old one stays.
    void ActivateView(std::int32_t viewId);
    /// -1 before the first.
    std::int32_t GetActiveViewId() const { return m_activeViewId; }
    CApplicationViewBase* GetView(std::int32_t viewId) const;
    CApplicationViewBase* GetActiveView() const { return GetView(m_activeViewId); }
    const std::map<std::int32_t, CApplicationViewBase*>& GetViews() const { return m_views; }
    /// Removes an older view with the same id.
    void AddView(std::unique_ptr<CApplicationViewBase> view);
    /// The view may still be on the stack: it goes in the next turn of the event loop.
    void RemoveView(std::int32_t viewId);
    void RemoveAllViews();
    /// Hands the view back, to be added again later. Null when there is none.
    std::unique_ptr<CApplicationViewBase> TakeView(std::int32_t viewId);
    void SetControlData(std::int32_t viewId, std::u16string_view answer);
    void UpdateEnableState();

    /// Keeps a dialog for the pages that show it. Returns false when the id is taken.
    bool AddDialog(std::int32_t id, std::unique_ptr<CustomDialog> dialog);
    CustomDialog* FindDialog(std::int32_t id) const override;

    /// Builds navigation and views anew.
    void SetLayoutDescription(std::u16string_view description);
    void SetCustomViewFactory(ICustomViewFactory* factory) { m_customViews = factory; }

    /// Exists while views are built anew: nothing is painted, and the user goes on in the end where he was, with what
    /// he has half typed.
    class Rebuild
    {
    public:
        explicit Rebuild(const CUIController& controller);
        ~Rebuild();
        Rebuild(const Rebuild&) = delete;
        Rebuild& operator=(const Rebuild&) = delete;

    private:
        const CUIController& m_controller;
        const QPointer<QWidget> m_area;
        /// The parameter, and which of its fields it is.
        std::u16string m_tag;
        std::ptrdiff_t m_field = -1;
        std::optional<QString> m_typedText;
    };

    // Areas. They throw a `ComError` with E_POINTER when the window has gone, which happens while the user is asked
    // something, too.

    void SetAreas(const Areas& areas) { m_areas = areas; }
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
    /// The navigation's share of the width. The same share again leaves the splitter where the user has moved it.
    void SetSplitterProportion(double share);

    // The session.

    /// Null detaches the model: from then on events are not dealt with.
    void SetEditModel(IUIEditModel* model) { m_editModel = model; }
    /// Shows what the attributes of a `DTMInfo` element say; those that are absent or empty change nothing.
    void ApplyDtmInfo(std::u16string_view information);
    /// Hands a notification to the areas, the edit model and the shown view, in this order.
    void UpdateUI(UpdateCode code, const std::u16string& text);
    /// Lets all views see notifications, not only the shown one.
    void SetNotifyAllViews(bool notifyAll) { m_notifyAllViews = notifyAll; }
    /// The window goes: removes all views and forgets the areas.
    void Shutdown();

    Dispatcher& GetDispatcher() const { return m_dispatcher; }
    bool IsDataSetLocked() const { return m_isDataSetLocked; }
    void SetDataSetLocked(bool isLocked) { m_isDataSetLocked = isLocked; }
    ShownDeviceState GetDeviceState() const { return m_deviceState; }
    /// "observer", for example.
    const std::u16string& GetUserLevel() const { return m_userLevel; }
    /// Decides what may be edited. The status area goes on showing the user's own level.
    void SetUserLevel(std::u16string_view level);
    /// The edit model is asked before the user leaves a view.
    void EnableViewChangingEvent(bool enable) { m_raisesViewChanging = enable; }
    bool IsViewChangingEventEnabled() const { return m_raisesViewChanging; }

private:
    template <typename Area>
    static Area& Get(Area* area)
    {
        return area ? *area : throw ComError(E_POINTER);
    }

    bool ShowView(std::int32_t viewId);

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
    std::u16string m_userLevel;
    ShownDeviceState m_deviceState = ShownDeviceState::Disconnected;
    bool m_isDataSetLocked = false;
    bool m_isPrivateDialogEnabled = false;
    bool m_notifyAllViews = false;
    bool m_raisesViewChanging = false;
};
