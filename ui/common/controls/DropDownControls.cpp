#include "ui/common/controls/DropDownControls.h"

#include "platform/window/ChoiceList.h"
#include "platform/window/EntryEnd.h"
#include "platform/window/QtText.h"

#include <utility>

namespace {

/// Pages are narrow and choices rarely have a unit, so its column is small.
RowGeometry GeometryOf(QSize field)
{
    return {.field = field, .unitWidth = 0};
}

} // namespace

CFdtComboBoxControl::CFdtComboBoxControl(const ControlDescription& description, IApplicationView& view,
                                         IUIController* controller)
    : CFdtComboBoxControl(description, view, controller,
                          GeometryOf({description.ChooseSize(usualField).width(), usualField.height()}))
{
}

CFdtComboBoxControl::CFdtComboBoxControl(const ControlDescription& description, IApplicationView& view,
                                         IUIController* controller, const RowGeometry& geometry)
    : CValueControl(description, view, controller, geometry), m_list(new ChoiceList(this))
{
    m_list->setMaxVisibleItems(7);
    SetChoices(description.choices);
    m_list->OnChosen([this] { OnChosen(); });
    SetField(*m_list);
}

bool CFdtComboBoxControl::SetChoices(const CChoiceCollection& choices)
{
    if (choices == m_choices)
        return false;
    m_choices = choices;
    m_list->clear();
    for (const CChoice& choice : m_choices.GetChoices())
        m_list->addItem(ToQt(choice.caption));
    return true;
}

void CFdtComboBoxControl::ApplyData(const ControlData& answer)
{
    const bool hasNewChoices = answer.choices && SetChoices(*answer.choices);
    ApplyAvailable(answer);
    m_deliveredIndex.reset();
    if (answer.value)
        m_deliveredIndex = m_choices.SelectByTag(*answer.value);
    if (hasNewChoices || !KeepsChoice())
        m_list->setCurrentIndex(m_deliveredIndex.value_or(-1));
    ApplySemanticError(answer);
    ApplyToolTip(answer);
    ApplyUnit(answer);
    ApplyLabel(answer);
    ApplyRefreshing(answer);
    ApplyEnabled(answer);
    ApplyVisible(answer);
    ApplyModified(answer);
}

void CFdtComboBoxControl::SetFieldEditable(bool isEditable)
{
    m_list->setEnabled(isEditable);
}

void CFdtComboBoxControl::RaiseChoice()
{
    const int index = m_list->currentIndex();
    CComboBoxSetEvent event(GetValueSource(), m_choices.GetChoice(index), index);
    Raise(event);
}

CFdtCustomComboBoxControl::CFdtCustomComboBoxControl(const ControlDescription& description, IApplicationView& view,
                                                     IUIController* controller)
    : CFdtCustomComboBoxControl(description, view, controller, GeometryOf(description.ChooseSize(usualField)))
{
}

CFdtCustomComboBoxControl::CFdtCustomComboBoxControl(const ControlDescription& description, IApplicationView& view,
                                                     IUIController* controller, const RowGeometry& geometry)
    : CFdtComboBoxControl(description, view, controller, geometry)
{
    GetList().OnClosed([this] { Commit(); });
    OnEntryEnd(GetList(), [this] { Commit(); });
    GetList().setEnabled(true);
    SetFieldEditable(IsFieldEditable());
}

void CFdtCustomComboBoxControl::SetFieldEditable(bool isEditable)
{
    GetList().SetReadOnly(!isEditable);
}

bool CFdtCustomComboBoxControl::IsValueModified() const
{
    return IsModified() || (GetDeliveredIndex() && GetList().currentIndex() != *GetDeliveredIndex());
}

void CFdtCustomComboBoxControl::OnChosen()
{
    m_isChoosing = IsFieldEditable();
    if (!m_isChoosing)
        GetList().setCurrentIndex(GetDeliveredIndex().value_or(-1));
    UpdateDataState();
}

void CFdtCustomComboBoxControl::Commit()
{
    if (!std::exchange(m_isChoosing, false))
        return;
    // Choosing the same entry again changes nothing.
    const bool isChanged = GetDeliveredIndex() && GetList().currentIndex() != *GetDeliveredIndex();
    if (isChanged || HasRefusedEntry())
        RaiseChoice();
    UpdateDataState();
}
