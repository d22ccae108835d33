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
    void ShowValue(const std::u16string& tag) override;
    std::u16string GetShownValue() const override;
    void SetFieldEditable(bool isEditable) override;
    /// Called when the user has chosen an entry, even the same one again.
    virtual void OnChosen();

    void RaiseChoice();
    ChoiceList& GetList() const { return *m_list; }

private:
    void SetChoices(const CChoiceCollection& choices);

    CChoiceCollection m_choices;
    ChoiceList* m_list;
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
    bool IsValueModified() const override;

private:
    /// Returns whether the list shows another entry than the core's value has.
    bool ShowsOtherChoice() const;
    void Commit();
};
