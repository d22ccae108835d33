#pragma once

#include "ui/common/controls/ControlBase.h"

namespace Online {

/// A caption with something large below it, such as a chart.
class CZorvikCustomControl : public CFdtControlBase
{
public:
    /// Clears the shown data.
    virtual void ClearData() = 0;

protected:
    CZorvikCustomControl(std::int32_t controlId, std::u16string_view label, IApplicationView& view,
                         IUIController* controller);

    /// Places the widget below the caption, and makes the control large enough for both.
    void SetContent(QWidget& content, QSize size);

    void ApplyData(const ControlData&) override {}

private:
    QWidget* m_caption;
};

} // namespace Online
