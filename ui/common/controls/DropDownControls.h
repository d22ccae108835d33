#pragma once

#include "ui/common/controls/ValueControl.h"

class ChoiceList;

/// A choice from a list. A new selection takes effect at once.
class CFdtComboBoxControl : public CValueControl
{
public:
    CFdtComboBoxControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    CFdtComboBoxControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                        const RowGeometry& geometry);

    void ApplyData(const ControlData& answer) override;
    void SetFieldEditable(bool isEditable) override;
    /// Called when the user has chosen an entry, even the same one again.
    virtual void OnChosen() { RaiseChoice(); }
    /// Returns whether the user's choice stays when the core sends the value.
    virtual bool KeepsChoice() const { return HasRefusedEntry(); }

    void RaiseChoice();
    ChoiceList& GetList() const { return *m_list; }
    /// Returns the entry of the last value from the core: -1 when the list lacks it, nothing when there was no value.
    std::optional<int> GetDeliveredIndex() const { return m_deliveredIndex; }

private:
    /// Returns whether the entries have changed.
    bool SetChoices(const CChoiceCollection& choices);

    CChoiceCollection m_choices;
    ChoiceList* m_list;
    std::optional<int> m_deliveredIndex;
};

/// A choice that takes effect when the user closes the list, presses Enter, or leaves the field.
///
/// Users who may not change the value can still open the list.
class CFdtCustomComboBoxControl : public CFdtComboBoxControl
{
public:
    CFdtCustomComboBoxControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);
    CFdtCustomComboBoxControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                              const RowGeometry& geometry);

protected:
    void SetFieldEditable(bool isEditable) override;
    void OnChosen() override;
    bool KeepsChoice() const override { return m_isChoosing || HasRefusedEntry(); }
    bool IsValueModified() const override;

private:
    void Commit();

    /// The user has chosen an entry but hasn't confirmed it yet.
    bool m_isChoosing = false;
};
