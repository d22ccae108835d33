#include "ui/common/controls/DropDownControls.h"

#include "platform/window/ChoiceList.h"
#include "platform/window/EntryEnd.h"
#include "platform/window/QtText.h"

namespace {

/// Few choices have a unit, and pages are narrow.
RowGeometry WithoutEmptyUnit(const ControlDescription& description, RowGeometry geometry)
{
    if (description.unit.empty())
        geometry.unitWidth = 0;
    return geometry;
}

} // namespace

CFdtComboBoxControl::CFdtComboBoxControl(const ControlDescription& description, CApplicationViewBase& view,
                                         IUIController* controller, const RowGeometry& geometry)
    : CValueControl(description, view, controller, WithoutEmptyUnit(description, geometry))
    , m_list(new ChoiceList(this))
{
    m_list->setMaxVisibleItems(12);
    SetChoices(description.choices);
    m_list->OnChosen([this] { OnChosen(); });
    SetField(*m_list);
}

void CFdtComboBoxControl::SetChoices(const CChoiceCollection& choices)
{
    if (choices == m_choices)
        return;
    m_choices = choices;
    m_list->clear();
    for (const CChoice& choice : m_choices.GetChoices())
        m_list->addItem(ToQt(choice.caption));
}

void CFdtComboBoxControl::ApplyData(const ControlData& answer)
{
    if (answer.choices)
        SetChoices(*answer.choices);
    ApplyAvailable(answer);
    // What the user is choosing stays.
    const bool isChoosing = m_list->hasFocus() && m_deliveredIndex && m_list->currentIndex() != *m_deliveredIndex;
    m_deliveredIndex.reset();
    if (answer.value)
        m_deliveredIndex = m_choices.SelectByTag(*answer.value);
    if (!isChoosing)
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

CFdtCustomComboBoxControl::CFdtCustomComboBoxControl(const ControlDescription& description, CApplicationViewBase& view,
                                                     IUIController* controller, const RowGeometry& geometry)
    : CFdtComboBoxControl(description, view, controller, geometry)
{
    GetList().OnClosed([this] { Commit(); });
    OnEntryEnd(GetList(), [this] { Commit(); });
}

bool CFdtCustomComboBoxControl::IsValueModified() const
{
    return IsModified() || (GetDeliveredIndex() && GetList().currentIndex() != *GetDeliveredIndex());
}

void CFdtCustomComboBoxControl::Commit()
{
    // Who opens the list and closes it again has changed nothing.
    if (!GetDeliveredIndex() || GetList().currentIndex() == *GetDeliveredIndex())
        return;
    RaiseChoice();
    UpdateDataState();
}
