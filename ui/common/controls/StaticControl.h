#pragma once

#include "ui/common/controls/ControlBase.h"

/// A heading on a coloured bar. Its label is also its tag.
class CFdtStaticControl : public CFdtControlBase
{
public:
    CFdtStaticControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData&) override {}
    void paintEvent(QPaintEvent* event) override;

private:
    const std::u16string m_text;
};
