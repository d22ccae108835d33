/*
 * Shows a bar chart of percentages over travel or temperature, chosen by the page id.
 * CreateContent builds the chart and keeps a pointer to it, which ShowData and FillReportData use
 * without a check, so it has to run before them.
 */
#include "ui/online/views/HistogramView.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/ReportNames.h"
#include "platform/window/QtText.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/UIController.h"
#include "ui/online/views/ChartControl.h"

namespace Online {

CHistogramView::CHistogramView(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
    : CCustomViewBase(viewId, controller, core)
{
}

std::unique_ptr<ILayoutManager> CHistogramView::CreateLayout()
{
    return std::make_unique<CMixedColumnLayout>(*this);
}

void CHistogramView::CreateContent()
{
    const bool isTravel = GetViewId() == Ui::Page::TravelHistogram;
    auto chart = std::make_unique<CFdtiPlotControl>(isTravel ? 19001 : 19002, u"Histogram", *this, GetController());
    m_chart = chart.get();
    Plot& plot = m_chart->GetPlot();
    plot.AddChannel({.title = isTravel ? u"Travel"_qs : u"Temperature"_qs,
                     .colour = 0xffff0000,
                     .style = Plot::Style::Bars,
                     .valueAxis = {.title = u"%"_qs}});
    // Temperature gets a fixed axis that starts at -40 and spans 130, so it ends at 90. Travel
    // names no range of its own.
    if (isTravel)
        plot.SetXAxis({.title = u"Travel %"_qs});
    else
        // The device counts in bands of Celsius, whatever unit it shows.
        plot.SetXAxis({ToQt(GetController()->GetTextResource().GetText(TextKey{u"degC"})), -40, 130});
    RegisterControl(std::move(chart));
}

void CHistogramView::ShowData(const Xml::Node& element)
{
    m_chart->AddPoints(element);
    // Besides the points of the chart, the data that the core has for this page is passed on to
    // the controls.
    SetControlData(GetCore().GetViewDataByViewId(GetViewId()));
}

void CHistogramView::FillReportData(Xml::Node& report)
{
    // SaveImage runs before SetAttribute, so when it throws, the report is left without the
    // attribute and the exception goes no further.
    try {
        report.SetAttribute(Ui::Attribute::GraphFileName, m_chart->SaveImage(GetCore()));
    } catch (...) {
        // A report with only the values is still useful.
        LogCurrentException(u"");
    }
}

} // namespace Online
