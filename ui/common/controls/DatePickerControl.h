#pragma once

#include "ui/common/controls/Validator.h"
#include "ui/common/controls/ValueControl.h"

class QDateEdit;

/// A date, typed or chosen from a calendar.
class CFdtDatePickerControl : public CValueControl
{
public:
    CFdtDatePickerControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    std::optional<std::u16string> FindError() const override;
    void SetFieldEditable(bool isEditable) override;

private:
    std::u16string GetDate() const;
    void Commit();

    QDateEdit* m_picker;
    std::unique_ptr<IValidator> m_validator;
    /// The user has chosen another date, and the edit model doesn't know it yet.
    bool m_isChanged = false;
};
