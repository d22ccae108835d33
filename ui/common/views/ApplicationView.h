#pragma once

#include "interfaces/UpdateUI.h"
#include "ui/common/controls/ControlBase.h"

#include <QScrollArea>
#include <map>
#include <memory>

class IUIController;

/// The state of a view: that of its worst control, with that control's tag.
struct ViewSummarizedInfo
{
    DataState state = DataState::Normal;
    std::int32_t viewId = 0;
    std::u16string tag;
};

/// A page of a user interface: a scrollable area with controls, which its layout places.
///
/// Views of the device and tabbed views derive from it.
class CApplicationViewBase : public QScrollArea, public IApplicationViewLayout
{
public:
    CApplicationViewBase(std::int32_t viewId, IUIController* controller, QWidget* parent = nullptr);
    ~CApplicationViewBase() override;

    std::int32_t GetViewId() const { return m_viewId; }
    IUIController* GetController() const { return m_controller; }

    /// Null lets every control stay where it was described.
    void SetLayoutManager(std::unique_ptr<ILayoutManager> manager) { m_layoutManager = std::move(manager); }
    /// Takes the control over. One whose id is taken is refused and deleted.
    void RegisterControl(std::unique_ptr<CFdtControlBase> control);
    /// Places the controls anew.
    void Arrange();
    void SetScrollSize(QSize size) override;
    void SetDivider(QRect place) override;

    /// The view becomes the one that is shown, or stops being it.
    virtual void Activate() { m_isActive = true; }
    virtual void Deactivate() { m_isActive = false; }
    bool IsActive() const { return m_isActive; }

    /// Gives each control the `ControlData` element of its tag. A text that is no XML changes nothing.
    virtual void SetControlData(std::u16string_view answer);
    /// The `ListOfControls` document that asks for the data of all controls.
    virtual std::u16string BuildListOfControls() const;

    /// A notification of the core, for views that understand it. Returns whether it was meant for this view.
    virtual bool OnNotification(UpdateCode, const std::u16string& /*text*/) { return false; }

    /// A control has a new state.
    void UpdateViewState();
    DataState GetViewState() const { return GetSummary().state; }
    virtual ViewSummarizedInfo GetSummary() const { return m_summary; }

    virtual void UpdateEnableStates();
    /// A marked control that can be edited shows an error.
    virtual bool HasBlockingInput() const;
    /// A control is modified, and shows no error.
    virtual bool HasApplicableChanges() const;
    /// Returns false when there is no such control.
    bool MarkControl(std::int32_t controlId);

    QPoint GetScrollOffset() const;
    void SetScrollOffset(QPoint offset);

    /// Has the user begin with the first thing that can be used.
    void FocusFirstField();

    void SetHelpContextId(std::uint32_t id) { m_helpContextId = id; }
    std::uint32_t GetHelpContextId() const { return m_helpContextId; }

    /// Controls raise no events any more: the view is about to be removed.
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
    /// All are as wide as the widest.
    void AlignButtons();

    const std::int32_t m_viewId;
    IUIController* const m_controller;
    std::unique_ptr<ILayoutManager> m_layoutManager;
    /// The page owns them.
    std::map<std::int32_t, CFdtControlBase*> m_controls;
    ViewSummarizedInfo m_summary;
    std::uint32_t m_helpContextId = 0;
    QSize m_scrollSize{0, 0};
    QWidget* m_divider = nullptr;
    bool m_isActive = false;
    bool m_isTakingData = false;
};
