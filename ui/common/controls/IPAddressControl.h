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
    void SetFieldEditable(bool isEditable) override;

private:
    void Commit();

    QLineEdit* m_field;
    /// The core spells the address differently from the field.
    bool m_isRespelled = false;
};
