#pragma once

#include "ui/common/controls/ValueControl.h"

class ChoiceList;

/// A choice from a list. Each new selection is the new value at once.
class CFdtComboBoxControl : public CValueControl
{
public:
    CFdtComboBoxControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller);

protected:
    CFdtComboBoxControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller,
                        const RowGeometry& geometry);

    void ApplyData(const ControlData& answer) override;
    void SetFieldEditable(bool isEditable) override;
    /// The user has taken an entry, be it the same again.
    virtual void OnChosen() { RaiseChoice(); }
    /// The list goes on showing what the user has chosen when the core tells the value.
    virtual bool KeepsChoice() const { return HasRefusedEntry(); }

    void RaiseChoice();
    ChoiceList& GetList() const { return *m_list; }
    /// What the core has told last; -1 when that is no entry, and nothing when it told no value.
    std::optional<int> GetDeliveredIndex() const { return m_deliveredIndex; }

private:
    /// Returns whether the list has new entries.
    bool SetChoices(const CChoiceCollection& choices);

    CChoiceCollection m_choices;
    ChoiceList* m_list;
    std::optional<int> m_deliveredIndex;
};

/// A choice that counts when the user confirms it: he closes the list, lets go of Enter, or leaves the field.
///
/// Who may not change the value can still look at the choices.
class CFdtCustomComboBoxControl : public CFdtComboBoxControl
{
public:
    CFdtCustomComboBoxControl(const ControlDescription& description, CApplicationViewBase& view,
                              IUIController* controller);
    CFdtCustomComboBoxControl(const ControlDescription& description, CApplicationViewBase& view,
                              IUIController* controller, const RowGeometry& geometry);

protected:
    void SetFieldEditable(bool isEditable) override;
    void OnChosen() override;
    bool KeepsChoice() const override { return m_isChoosing || HasRefusedEntry(); }
    bool IsValueModified() const override;

private:
    void Commit();

    /// The user has chosen an entry, and not confirmed it yet.
    bool m_isChoosing = false;
};
