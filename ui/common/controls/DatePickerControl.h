#pragma once

#include "ui/common/controls/Validator.h"
#include "ui/common/controls/ValueControl.h"

class DateField;

/// A date, typed or chosen from a calendar.
class CFdtDatePickerControl : public CValueControl
{
public:
    CFdtDatePickerControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    void ShowValue(const std::u16string& date) override;
    std::u16string GetShownValue() const override;
    std::optional<std::u16string> FindInvalidValue() const override;
    void SetFieldEditable(bool isEditable) override;

private:
    void Commit();

    DateField* m_picker;
    std::unique_ptr<IValidator> m_validator;
};
