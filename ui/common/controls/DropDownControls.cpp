#include "ui/common/controls/DropDownControls.h"

#include "platform/window/ChoiceList.h"
#include "platform/window/FieldInput.h"
#include "platform/window/QtText.h"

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

void CFdtComboBoxControl::SetChoices(const CChoiceCollection& choices)
{
    if (choices == m_choices)
        return;
    const std::u16string shown = GetShownValue();
    m_choices = choices;
    m_list->clear();
    for (const CChoice& choice : m_choices.GetChoices())
        m_list->addItem(ToQt(choice.caption));
    ShowValue(shown); // Qt has selected the first one
    if (m_list->currentIndex() < 0)
        GiveUpEntry();
}

void CFdtComboBoxControl::ShowValue(const std::u16string& tag)
{
    m_list->setCurrentIndex(m_choices.SelectByTag(tag));
}

std::u16string CFdtComboBoxControl::GetShownValue() const
{
    return m_choices.GetChoice(m_list->currentIndex()).tag;
}

void CFdtComboBoxControl::ApplyData(const ControlData& answer)
{
    if (answer.choices)
        SetChoices(*answer.choices);
    ApplyAvailable(answer);
    ApplyValue(answer.value.value_or(u""));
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

void CFdtComboBoxControl::OnChosen()
{
    BeginEntry();
    RaiseChoice();
}

void CFdtComboBoxControl::RaiseChoice()
{
    CValueEvent event(GetValueSource(), m_choices.GetChoice(m_list->currentIndex()).tag);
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
    OnInputEnd(GetList(), [this] { Commit(); });
    GetList().setEnabled(true);
    SetFieldEditable(IsFieldEditable());
}

void CFdtCustomComboBoxControl::SetFieldEditable(bool isEditable)
{
    GetList().SetReadOnly(!isEditable);
}

bool CFdtCustomComboBoxControl::ShowsOtherChoice() const
{
    return GetList().currentIndex() >= 0 && GetShownValue() != GetToldValue();
}

bool CFdtCustomComboBoxControl::IsValueModified() const
{
    return IsModified() || ShowsOtherChoice();
}

void CFdtCustomComboBoxControl::OnChosen()
{
    BeginEntry();
}

void CFdtCustomComboBoxControl::Commit()
{
    if (!IsEntering())
        return;
    // Choosing the same entry again changes nothing.
    if (ShowsOtherChoice())
        RaiseChoice();
    else
        GiveUpEntry();
}
