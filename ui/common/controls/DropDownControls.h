#pragma once

#include "ui/common/controls/ValueControl.h"

class ChoiceList;

/// A choice from a list. Each new selection is the new value at once.
class CFdtComboBoxControl : public CValueControl
{
public:
    CFdtComboBoxControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller,
                        const RowGeometry& geometry = {.unitWidth = 70});

protected:
    void ApplyData(const ControlData& answer) override;
    void SetFieldEditable(bool isEditable) override;
    /// The user has taken an entry, be it the same again.
    virtual void OnChosen() { RaiseChoice(); }

    void RaiseChoice();
    ChoiceList& GetList() const { return *m_list; }
    /// What the core has told last; -1 when that is no entry, and nothing when it told no value.
    std::optional<int> GetDeliveredIndex() const { return m_deliveredIndex; }

private:
    void SetChoices(const CChoiceCollection& choices);

    CChoiceCollection m_choices;
    ChoiceList* m_list;
    std::optional<int> m_deliveredIndex;
};

/// A choice that counts when the user confirms it: he closes the list, lets go of Enter, or leaves the field.
class CFdtCustomComboBoxControl : public CFdtComboBoxControl
{
public:
    CFdtCustomComboBoxControl(const ControlDescription& description, CApplicationViewBase& view,
                              IUIController* controller, const RowGeometry& geometry = {.unitWidth = 70});

protected:
    void OnChosen() override { UpdateDataState(); }
    bool IsValueModified() const override;

private:
    void Commit();
};
