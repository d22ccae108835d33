#include "ui/common/controls/ControlBase.h"

#include "platform/window/FieldInput.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/ApplicationView.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIController.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <utility>

namespace {

/// Returns the id of the text that explains the state. Errors bring their own text.
std::uint32_t TextIdOf(DataState state)
{
    switch (state) {
    case DataState::NotAvailable:
        return 28;
    case DataState::Modified:
        return 30;
    case DataState::InstanceDataSet:
        return 36;
    default:
        return 29;
    }
}

/// An absent attribute counts as true.
bool IsTrue(const ControlAttribute& attribute)
{
    return !attribute || CConversions::to_bool(*attribute);
}

} // namespace

CFdtControlBase::CFdtControlBase(const ControlDescription& description, IApplicationView& view,
                                 IUIController* controller)
    : QWidget(view.GetPage())
    , m_view(view)
    , m_controller(controller)
    , m_controlId(description.controlId)
    , m_tag(description.tag)
    , m_enableIconTooltip(description.enableIconTooltip)
    , m_showInstanceDatasetIcon(description.showInstanceDatasetIcon)
    , m_isReadOnly(!description.isEnabled)
    , m_helpContextId(description.helpContextId)
{
    groupType = description.groupType;
    isNewRow = description.isNewRow;
    column = description.column;
    move(description.location);
}

void CFdtControlBase::SetControlData(const ControlData& answer)
{
    {
        const QScopedValueRollback isTakingData(m_isTakingData, true);
        ApplyData(answer);
    }
    UpdateDataState();
}

bool CFdtControlBase::IsEditable() const
{
    return m_isEnabled && m_controller && m_controller->IsEditAllowed();
}

bool CFdtControlBase::MayKeepEntry() const
{
    return !m_isReadOnly && m_isEnabled && m_controller && m_controller->HasEditRight();
}

void CFdtControlBase::ApplyEnabled(const ControlData& answer)
{
    m_isEnabled = IsTrue(answer.enabled);
    UpdateEnableState();
}

void CFdtControlBase::ApplyVisible(const ControlData& answer)
{
    setVisible(IsTrue(answer.visible));
}

void CFdtControlBase::ApplyHelpContextId(const ControlData& answer)
{
    if (answer.helpContextId && *answer.helpContextId != u"-1")
        m_helpContextId = CConversions::to_ulong(*answer.helpContextId);
}

// What the user enters

bool CFdtControlBase::IsBlocking() const
{
    if (!MayKeepEntry())
        return false;
    return (m_entry && m_entry->refusal) || (m_isModified && m_dataState == DataState::SemanticError);
}

void CFdtControlBase::Show(const std::u16string& value)
{
    const QScopedValueRollback isTakingData(m_isTakingData, true);
    ShowValue(value);
}

void CFdtControlBase::ApplyValue(const std::u16string& value)
{
    if (std::exchange(m_toldValue, value) != value && !IsEntering())
        m_entry.reset();
    if (!m_entry)
        Show(value);
}

void CFdtControlBase::BeginEntry()
{
    m_entry.emplace();
    if (!IsFieldEditable())
        return GiveUpEntry();
    UpdateDataState();
}

void CFdtControlBase::GiveUpEntry()
{
    if (!std::exchange(m_entry, std::nullopt))
        return;
    Show(m_toldValue);
    UpdateDataState();
}

std::optional<CFdtControlBase::KeptEntry> CFdtControlBase::KeepEntry() const
{
    if (!m_entry)
        return std::nullopt;
    return KeptEntry{*m_entry, GetShownValue(), m_toldValue};
}

void CFdtControlBase::RestoreEntry(const KeptEntry& kept)
{
    if (!MayKeepEntry() || (kept.entry.refusal && kept.toldValue != m_toldValue))
        return;
    m_entry = kept.entry;
    Show(kept.shownValue);
    UpdateDataState();
}

void CFdtControlBase::Raise(CValueEvent& event)
{
    if (AreEventsBlocked())
        return;
    if (!MayKeepEntry())
        return GiveUpEntry();
    // The edit model may refresh the page within the event, and then the field shows what the core has.
    const std::u16string value = GetShownValue();
    const std::optional<std::u16string> invalid = event.isValid ? std::nullopt : FindInvalidValue();
    const std::u16string formerValue = std::exchange(m_toldValue, value);
    m_entry.reset();
    m_controller->HandleEvent(event);
    if (event.IsRefused() || !event.isValid) {
        if (m_toldValue == value)
            m_toldValue = formerValue;
        m_entry = Entry{event.IsRefused() ? event.GetErrorText() : invalid.value_or(u"")};
        Show(value);
    }
    UpdateDataState();
}

// The state

std::optional<std::u16string> CFdtControlBase::FindError() const
{
    if (m_entry && m_entry->refusal)
        return m_entry->refusal;
    std::optional<std::u16string> error = FindInvalidValue();
    return error || m_entry ? error : m_semanticError;
}

void CFdtControlBase::UpdateDataState()
{
    const std::optional<std::u16string> error = FindError();
    // A value that is out of date must not hide why the user's entry was refused.
    const bool isRefused = m_entry && m_entry->refusal;
    const DataState state = isRefused                   ? DataState::SemanticError
                            : !m_isAvailable            ? DataState::NotAvailable
                            : error                     ? DataState::SemanticError
                            : IsValueModified()         ? DataState::Modified
                            : m_showInstanceDatasetIcon ? DataState::InstanceDataSet
                            : m_isRefreshing            ? DataState::Refreshing
                                                        : DataState::Normal;
    std::u16string toolTip;
    if (state == DataState::SemanticError)
        toolTip = *error;
    else if (state != DataState::Normal && m_enableIconTooltip && m_controller)
        toolTip = m_controller->GetTextResource().GetTextById(TextIdOf(state));
    // Most new data change neither, and drawing is the expensive part.
    if (state != m_dataState || toolTip != m_stateToolTip)
        ShowDataState(state, toolTip);
    m_stateToolTip = std::move(toolTip);
    const bool hasNewState = std::exchange(m_dataState, state) != state;
    const bool isBlocking = IsBlocking();
    if (std::exchange(m_isShownBlocking, isBlocking) != isBlocking || hasNewState)
        m_view.UpdateViewState();
}

ValueSource CFdtControlBase::GetValueSource() const
{
    return {m_view.GetViewId(), m_controlId, m_tag, m_showInstanceDatasetIcon};
}

void CFdtControlBase::RaiseAction(std::int32_t actionId)
{
    if (AreEventsBlocked() || !m_controller)
        return;
    CActionEvent event(actionId, m_tag);
    m_controller->HandleEvent(event);
}

void CFdtControlBase::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_F1 && m_helpContextId != 0 && m_controller)
        return m_controller->ShowHelp(m_view.GetViewId(), m_helpContextId);
    // Otherwise a dialog around the window would press its default button.
    if (IsEnter(*event))
        return event->accept();
    QWidget::keyPressEvent(event);
}
