#include "ui/common/controls/ControlBase.h"

#include "platform/window/EntryEnd.h"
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
    if (answer.value && *answer.value != m_toldValue) {
        m_toldValue = *answer.value;
        m_hasRefusedEntry = false;
    }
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

void CFdtControlBase::SetSemanticError(std::optional<std::u16string> error)
{
    if (!m_hasRefusedEntry)
        m_semanticError = std::move(error);
}

void CFdtControlBase::UpdateDataState()
{
    const std::optional<std::u16string> error = FindError();
    const DataState state = !m_isAvailable              ? DataState::NotAvailable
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
    if (state == m_dataState && toolTip == m_stateToolTip)
        return;
    ShowDataState(state, toolTip);
    m_stateToolTip = std::move(toolTip);
    if (state == m_dataState)
        return;
    m_dataState = state;
    m_view.UpdateViewState();
}

ValueSource CFdtControlBase::GetValueSource() const
{
    return {m_view.GetViewId(), m_controlId, m_tag, m_showInstanceDatasetIcon};
}

void CFdtControlBase::Raise(CValueEvent& event)
{
    if (AreEventsBlocked() || !IsEditable())
        return;
    // The edit model may refresh the page within the event. Only a refused entry must survive that.
    if (std::exchange(m_hasRefusedEntry, !event.isValid))
        m_semanticError.reset();
    m_controller->HandleEvent(event);
    if (event.IsRefused()) {
        m_semanticError = event.GetErrorText();
        m_hasRefusedEntry = true;
    }
    UpdateDataState();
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
