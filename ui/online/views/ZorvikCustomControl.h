#pragma once

#include "ui/common/controls/ControlBase.h"

namespace Online {

/// A caption with something large below it, such as a chart.
class CZorvikCustomControl : public CFdtControlBase
{
public:
    /// Forgets what is shown.
    virtual void ClearData() = 0;

protected:
    CZorvikCustomControl(std::int32_t controlId, std::u16string_view label, CApplicationViewBase& view,
                         IUIController* controller);

    /// Places the widget below the caption. The control is as large as both.
    void SetContent(QWidget& content, QSize size);

    void ApplyData(const ControlData&) override {}

private:
    QWidget* m_caption;
};

} // namespace Online
