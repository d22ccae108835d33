#pragma once

#include "interfaces/ui/DocumentNames.h"
#include "platform/window/Look.h"
#include "ui/common/controls/ControlDescription.h"
#include "ui/common/model/UIEvents.h"
#include "ui/common/views/LayoutManager.h"

#include <QWidget>

class CApplicationViewBase;
class IUIController;

/// One control of a view: a widget with everything that belongs to it, such as its label, as children.
///
/// The view feeds it the data of its parameter and asks for its state. A parent widget deletes it; code that drops one
/// earlier deletes it itself, and blocks its events first.
class CFdtControlBase : public QWidget, public ILayoutItem
{
public:
    /// The controller may be null: nothing can be edited then.
    CFdtControlBase(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller);

    /// Shows what the core says of the parameter. Raises no events.
    void SetControlData(const ControlData& answer);
    /// The user's right to edit, or the data set's lock, has changed.
    virtual void UpdateEnableState() {}

    std::int32_t GetControlId() const { return m_controlId; }
    const std::u16string& GetTag() const { return m_tag; }
    DataState GetDataState() const { return m_dataState; }
    bool IsShowInstanceDatasetIcon() const { return m_showInstanceDatasetIcon; }
    bool IsModified() const { return m_isModified; }
    /// The parameter may be written, and the user may write it now.
    bool IsEditable() const;
    /// A marked control with an error keeps the user from leaving the view.
    bool IsMarked() const { return m_isMarked; }
    void SetMarked(bool isMarked) { m_isMarked = isMarked; }

    /// From now on the control raises no events: it is about to be removed.
    void BlockEvents() { m_isRetired = true; }

    QSize GetSize() const override { return size(); }
    QPoint GetPosition() const override { return pos(); }
    void MoveTo(QPoint position) override { move(position); }

protected:
    /// The control's own part of `SetControlData`. Its events are blocked meanwhile.
    virtual void ApplyData(const ControlData& answer) = 0;
    /// The control's value differs from what the core has told.
    virtual bool IsValueModified() const { return m_isModified; }
    /// Why the value as it is shown can't be right; nothing when it can.
    virtual std::optional<std::u16string> FindError() const { return m_semanticError; }
    /// The control has a new state, or another reason for it. Those with a status icon show it.
    virtual void ShowDataState(DataState, const std::u16string& /*toolTip*/) {}

    // One attribute each, by the rules that all controls share.
    void ApplyAvailable(const ControlData& answer) { m_isAvailable = answer.available != u"0"; }
    void ApplyModified(const ControlData& answer) { m_isModified = answer.modified == u"1"; }
    void ApplyRefreshing(const ControlData& answer) { m_isRefreshing = answer.refreshing == u"1"; }
    void ApplySemanticError(const ControlData& answer) { SetSemanticError(answer.semanticError); }
    void ApplyEnabled(const ControlData& answer);
    void ApplyVisible(const ControlData& answer);
    void ApplyHelpContextId(const ControlData& answer);

    void SetAvailable(bool isAvailable) { m_isAvailable = isAvailable; }
    bool IsAvailable() const { return m_isAvailable; }
    /// What the core says; the reason of a refusal stays as long as the refused entry.
    void SetSemanticError(std::optional<std::u16string> error);
    /// The value that the core has told last.
    const std::u16string& GetToldValue() const { return m_toldValue; }
    /// The user's last entry was not taken. Fields go on showing it, until the core tells another value.
    bool HasRefusedEntry() const { return m_hasRefusedEntry; }
    /// Set for good by the description; what the core says later doesn't change the control's rights then.
    bool IsReadOnly() const { return m_isReadOnly; }

    /// Works out the state again, shows it, and tells the view when it is another one.
    void UpdateDataState();

    /// Who a value event comes from.
    ValueSource GetValueSource() const;
    /// Hands the event to the edit model, and shows why it was refused. Does nothing while events are blocked.
    void Raise(CValueEvent& event);
    bool AreEventsBlocked() const { return m_isRetired || m_isTakingData; }

    /// F1 asks for the help of this control, where it has its own. Enter goes no further.
    void keyPressEvent(QKeyEvent* event) override;

    IUIController* GetController() const { return m_controller; }
    CApplicationViewBase& GetView() const { return m_view; }

private:
    CApplicationViewBase& m_view;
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
    bool m_isMarked = false;
    std::optional<std::u16string> m_semanticError;
    std::u16string m_toldValue;
    bool m_hasRefusedEntry = false;
    DataState m_dataState = DataState::Normal;
    std::u16string m_stateToolTip;
    bool m_isTakingData = false;
    bool m_isRetired = false;
};
