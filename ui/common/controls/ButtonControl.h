#pragma once

#include "ui/common/controls/ControlBase.h"

class PushButton;

/// A button. It raises an action event with its action id and its tag.
class CFdtButtonControl : public CFdtControlBase
{
public:
    CFdtButtonControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    void UpdateEnableState() override;
    void SetWidth(int width);

protected:
    void ApplyData(const ControlData& answer) override;

private:
    const std::int32_t m_actionId;
    PushButton* m_button;
};
