#pragma once

#include "ui/common/controls/Validator.h"
#include "ui/common/controls/ValueControl.h"

#include <vector>

class QCheckBox;
class QRadioButton;

/// Shows a check box for each bit of a value. Bits without a box keep their value.
class CFdtBitEnumeratedControl : public CValueControl
{
public:
    CFdtBitEnumeratedControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    void ShowValue(const std::u16string& value) override;
    std::u16string GetShownValue() const override;
    std::optional<std::u16string> FindInvalidValue() const override;
    void SetFieldEditable(bool isEditable) override;

private:
    struct Bit
    {
        std::uint32_t mask;
        QCheckBox* box;
    };

    void OnBitClicked(std::uint32_t mask, bool isChecked);
    void SetValue(std::uint32_t value);

    std::vector<Bit> m_bits;
    std::uint32_t m_value = 0;
    std::unique_ptr<IValidator> m_validator;
};

/// A choice that shows all its entries, as option buttons in rows or columns.
class CFdtOptionControl : public CValueControl
{
public:
    CFdtOptionControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    void ShowValue(const std::u16string& tag) override;
    std::u16string GetShownValue() const override { return m_choices.GetSelectedChoice().tag; }
    void SetFieldEditable(bool isEditable) override;

private:
    void OnOptionClicked(const std::u16string& tag);

    CChoiceCollection m_choices;
    std::vector<QRadioButton*> m_buttons;
};
