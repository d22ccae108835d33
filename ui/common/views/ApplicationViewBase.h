#pragma once

#include "interfaces/UpdateUI.h"
#include "ui/common/controls/ApplicationView.h"
#include "ui/common/controls/ControlBase.h"
#include "ui/common/views/LayoutManager.h"

#include <QScrollArea>
#include <map>
#include <memory>

class IUIController;

/// The state of a view. It is the worst state of its controls, with the tag of that control.
struct ViewSummarizedInfo
{
    DataState state = DataState::Normal;
    std::int32_t viewId = 0;
    std::u16string tag;
};

/// A page of a user interface: a scrollable area with controls, which its layout places.
///
/// Views of the device and tabbed views derive from it.
class CApplicationViewBase : public QScrollArea, public IApplicationView, public IApplicationViewLayout
{
public:
    CApplicationViewBase(std::int32_t viewId, IUIController* controller, QWidget* parent = nullptr);
    ~CApplicationViewBase() override;

    std::int32_t GetViewId() const override { return m_viewId; }
    QWidget* GetPage() const override { return widget(); }
    IUIController* GetController() const { return m_controller; }

    /// With null, controls stay where their descriptions place them.
    void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) { m_layoutManager = std::move(manager); }
    /// Adds the control and owns it. A control with an id that is already in use is deleted.
    void RegisterControl(std::unique_ptr<CFdtControlBase> control);
    /// Lays out the controls again.
    void Arrange();
    void SetScrollSize(QSize size) override;
    void SetDivider(QRect place) override;

    /// Called when the view is shown, and when another one replaces it.
    virtual void Activate() { m_isActive = true; }
    virtual void Deactivate() { m_isActive = false; }
    bool IsActive() const { return m_isActive; }

    /// Passes each control the data with its tag.
    virtual void SetControlData(const ViewData& values);
    /// Called when the live values of the view are due, but the device can't be asked. An event may be running.
    virtual void OnReadMissed() {}
    /// Returns the `ListOfControls` document, which asks the core for the data of all controls.
    virtual std::u16string BuildListOfControls() const;

    /// Called for each notification from the core. Returns whether it was meant for this view.
    virtual bool OnNotification(UpdateCode, const std::u16string& /*text*/) { return false; }

    void UpdateViewState() override;
    DataState GetViewState() const { return GetSummary().state; }
    virtual ViewSummarizedInfo GetSummary() const { return m_summary; }

    virtual void UpdateEnableStates();
    /// Returns whether the user must correct or give up a value before the page can be applied.
    virtual bool HasBlockingInput() const;
    /// Returns whether a modified control has no error.
    virtual bool HasApplicableChanges() const;
    /// Shows the core's values in place of what the user has entered.
    void GiveUpEntries();

    QPoint GetScrollOffset() const;
    void SetScrollOffset(QPoint offset);

    /// Lets the user begin with the first thing that he can enter. Buttons don't count: his next key may be meant for
    /// the former page, and must not press one. Without an entry, the page itself gets the focus.
    void FocusFirstField();

    void SetHelpContextId(std::uint32_t id) { m_helpContextId = id; }
    std::uint32_t GetHelpContextId() const { return m_helpContextId; }

    /// Call it before the view is removed. From then on its controls raise no events.
    virtual void BlockEvents();

    CFdtControlBase* FindControl(std::int32_t controlId) const;
    bool HasControlWithTag(std::u16string_view tag) const;
    /// In ascending order of their ids.
    virtual const std::map<std::int32_t, CFdtControlBase*>& GetControls() const { return m_controls; }

protected:
    void DeleteControls();

    void resizeEvent(QResizeEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    ViewSummarizedInfo Summarize() const;
    void FitPage();
    /// Makes all buttons as wide as the widest.
    void AlignButtons();

    const std::int32_t m_viewId;
    IUIController* const m_controller;
    std::unique_ptr<ILayoutManager> m_layoutManager;
    /// The page owns them.
    std::map<std::int32_t, CFdtControlBase*> m_controls;
    ViewSummarizedInfo m_summary;
    bool m_isShownBlocked = false;
    std::uint32_t m_helpContextId = 0;
    QSize m_scrollSize{0, 0};
    QWidget* m_divider = nullptr;
    bool m_isActive = false;
    bool m_isTakingData = false;
};
