#pragma once

#include "interfaces/ui/DataState.h"
#include "interfaces/ui/DocumentNames.h"
#include "ui/common/controls/ControlDescription.h"
#include "ui/common/controls/LayoutItem.h"
#include "ui/common/controls/UIEvents.h"

#include <QWidget>

class IApplicationView;
class IUIController;

/// What the user has entered in a control, and the core doesn't have.
struct Entry
{
    /// Why it was refused. Nothing while the user is still entering it.
    std::optional<std::u16string> refusal;
};

/// One control of a view. Everything that belongs to it, such as its label, is a child widget.
///
/// The view passes it the data of its parameter and asks for its state. What the user enters stays until the core has
/// it, the core tells another value, or the user gives it up. Until then, data from the core don't replace it.
///
/// Its parent widget deletes it. Code that deletes it earlier must block its events first.
class CFdtControlBase : public QWidget, public ILayoutItem
{
public:
    /// Without a controller, nothing can be edited.
    CFdtControlBase(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    /// Shows the parameter's data from the core. Raises no events.
    void SetControlData(const ControlData& answer);
    /// Called when the user's right to edit, or the data set's lock, has changed.
    virtual void UpdateEnableState() {}

    std::int32_t GetControlId() const { return m_controlId; }
    const std::u16string& GetTag() const { return m_tag; }
    DataState GetDataState() const { return m_dataState; }
    bool IsShowInstanceDatasetIcon() const { return m_showInstanceDatasetIcon; }
    bool IsModified() const { return m_isModified; }
    /// Returns whether the parameter can be written, and the user may do so now.
    bool IsEditable() const;
    /// Returns whether the user must correct or give up a value before the page can be applied.
    bool IsBlocking() const;

    /// An entry on its way to the control that replaces this one.
    struct KeptEntry
    {
        Entry entry;
        std::u16string shownValue;
        std::u16string toldValue;
    };
    std::optional<KeptEntry> KeepEntry() const;
    /// Call it when the control has its data. A refused entry is dropped when they have another value.
    void RestoreEntry(const KeptEntry& kept);
    /// Shows the core's value in place of the user's entry.
    void GiveUpEntry();

    /// Call it before the control is removed. From then on it raises no events.
    void BlockEvents() { m_isRetired = true; }

    QSize GetSize() const override { return size(); }
    QPoint GetPosition() const override { return pos(); }
    void MoveTo(QPoint position) override { move(position); }

protected:
    /// The control's own part of `SetControlData`. Its events are blocked meanwhile.
    virtual void ApplyData(const ControlData& answer) = 0;
    // How a kind of field shows its value, and which one it shows. Controls without a field have none.
    virtual void ShowValue(const std::u16string& /*value*/) {}
    virtual std::u16string GetShownValue() const { return {}; }

    /// Returns whether the value differs from the one that the core sent.
    virtual bool IsValueModified() const { return m_isModified; }
    /// Returns why the control itself refuses the shown value, or nothing when it is valid.
    virtual std::optional<std::u16string> FindInvalidValue() const { return std::nullopt; }
    /// Called when the state, or the reason for it, has changed. Controls with a status icon show it.
    virtual void ShowDataState(DataState, const std::u16string& /*toolTip*/) {}

    // Each applies one attribute in the way that all controls share.
    void ApplyAvailable(const ControlData& answer) { m_isAvailable = answer.available != u"0"; }
    void ApplyModified(const ControlData& answer) { m_isModified = answer.modified == u"1"; }
    void ApplyRefreshing(const ControlData& answer) { m_isRefreshing = answer.refreshing == u"1"; }
    void ApplySemanticError(const ControlData& answer) { SetSemanticError(answer.semanticError); }
    /// Shows the core's value unless the user has entered another one.
    void ApplyValue(const std::u16string& value);
    void ApplyEnabled(const ControlData& answer);
    void ApplyVisible(const ControlData& answer);
    void ApplyHelpContextId(const ControlData& answer);

    void SetAvailable(bool isAvailable) { m_isAvailable = isAvailable; }
    bool IsAvailable() const { return m_isAvailable; }
    /// Sets the error that the core reports.
    void SetSemanticError(std::optional<std::u16string> error) { m_semanticError = std::move(error); }
    /// Returns the last value that the core sent.
    const std::u16string& GetToldValue() const { return m_toldValue; }
    /// Returns whether the user may change the value now.
    bool IsFieldEditable() const { return !m_isReadOnly && IsEditable(); }
    /// Returns whether the user's entry counts. While the device can't be reached, he can't change it, but it stays.
    bool MayKeepEntry() const;

    /// Works out the state again and shows it. Tells the view when the state has changed.
    void UpdateDataState();

    /// Returns what identifies this control in a value event.
    ValueSource GetValueSource() const;
    /// Call it when the user has changed the shown value. If it can't be edited, the core's value is shown again.
    void BeginEntry();
    /// Returns whether the user has changed the shown value since it was last handed to the edit model.
    bool IsEntering() const { return m_entry && !m_entry->refusal; }
    /// Returns whether the shown value is the user's.
    bool HasEntry() const { return m_entry.has_value(); }
    /// Hands the entry to the edit model. If it is refused, it stays with the reason. If the user has lost the right to
    /// edit the value, the core's value is shown again.
    void Raise(CValueEvent& event);
    /// Tells the edit model that the user has pressed the control's button.
    void RaiseAction(std::int32_t actionId);
    bool AreEventsBlocked() const { return m_isRetired || m_isTakingData; }

    /// F1 asks for the control's help if it has any. Enter isn't passed on.
    void keyPressEvent(QKeyEvent* event) override;

    IUIController* GetController() const { return m_controller; }
    const IApplicationView& GetView() const { return m_view; }

private:
    std::optional<std::u16string> FindError() const;
    void Show(const std::u16string& value);

    IApplicationView& m_view;
    IUIController* const m_controller;
    const std::int32_t m_controlId;
    const std::u16string m_tag;
    const bool m_enableIconTooltip;
    const bool m_showInstanceDatasetIcon;
    const bool m_isReadOnly;
    std::uint32_t m_helpContextId;

    bool m_isEnabled = true;
    bool m_isAvailable = true;
    bool m_isModified = false;
    bool m_isRefreshing = false;
    std::optional<std::u16string> m_semanticError;
    std::u16string m_toldValue;
    std::optional<Entry> m_entry;
    bool m_isShownBlocking = false;
    DataState m_dataState = DataState::Normal;
    std::u16string m_stateToolTip;
    bool m_isTakingData = false;
    bool m_isRetired = false;
};
