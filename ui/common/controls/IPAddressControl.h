#pragma once

#include "ui/common/controls/ValueControl.h"

class QLineEdit;

/// An address of four numbers.
class CFdtIPAddressControl : public CValueControl
{
public:
    CFdtIPAddressControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    void ShowValue(const std::u16string& address) override;
    std::u16string GetShownValue() const override;
    void SetFieldEditable(bool isEditable) override;

private:
    /// Returns whether the core spells the address differently from the field.
    bool IsRespelled() const;
    void Commit();

    QLineEdit* m_field;
};
