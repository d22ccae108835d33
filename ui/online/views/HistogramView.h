#pragma once

#include "ui/online/views/CustomView.h"

namespace Online {

class CFdtiPlotControl;

/// How long the valve has been at each position, or at each temperature.
class CHistogramView : public CCustomViewBase
{
public:
    CHistogramView(std::int32_t viewId, CUIController& controller, const CoreAccess& core);

protected:
    void ShowData(const Xml::Node& element) override;
    std::unique_ptr<ILayoutManager> CreateLayout() override;
    void CreateContent() override;
    void FillReportData(Xml::Node& report) override;

private:
    CFdtiPlotControl* m_chart = nullptr;
};

} // namespace Online
