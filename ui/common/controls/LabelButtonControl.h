#pragma once

#include "ui/common/controls/ControlBase.h"

class PushButton;
class QLabel;

/// A button beside a label, with a text or a picture.
class CFdtLabelButtonControl : public CFdtControlBase
{
public:
    CFdtLabelButtonControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    void UpdateEnableState() override;

protected:
    void ApplyData(const ControlData& answer) override;

private:
    void SetButtonText(std::u16string_view text);

    const std::int32_t m_actionId;
    QLabel* m_label;
    PushButton* m_button;
};
