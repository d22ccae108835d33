/*
 * Draws live values as lines over time. SetControlData passes a new value through Draw to
 * OnTrendValue of the derived view, which decides whether it becomes a point. EndLines breaks the
 * lines where values are unavailable, unreadable or no longer read. When a unit changes, the
 * derived view clears the plot and sets a new axis before it adds more points.
 */
#include "ui/online/views/TrendsView.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DeviceIds.h"
#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/ReportNames.h"
#include "platform/text/Numbers.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/Indicators.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/UIController.h"
#include "ui/online/views/ChartControl.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace Online {

namespace {

constexpr QRgb red = 0xffff0000;
constexpr QRgb blue = 0xff0000ff;

/// The page gets many parameters, but the chart shows only these.
bool IsDrawn(const ControlData& item)
{
    const std::uint32_t id = TextToULong(item.tag);
    return id == Ui::Parameter::ActualPosition || id == Ui::Parameter::Temperature || id == Ui::Parameter::SetPoint;
}

} // namespace

CTrendsView::CTrendsView(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
    : CCustomViewBase(viewId, controller, core)
{
}

void CTrendsView::CreateContent()
{
    const bool isOperation = GetViewId() == Ui::Page::OperationTrend;
    auto chart = std::make_unique<CFdtiPlotControl>(
        isOperation ? 19003 : 19004, isOperation ? u"Operation Trend" : u"Temperature Trends", *this, GetController());
    // This must be set before SetupChannels, because the temperature view already reaches the plot
    // through GetPlot there. SetupChannels is called here and not in the constructor, where the
    // derived override isn't active yet.
    m_chart = chart.get();
    SetupChannels(GetPlot());
    GetPlot().ShowTime(5min);
    GetPlot().FollowTime(true);
    GetPlot().ShowOptions(GetController()->IsPrivateDialogEnabled(), GetOptionNames());
    RegisterControl(std::move(chart));
}

std::array<QString, 4> CTrendsView::GetOptionNames() const
{
    const ITextResource& texts = GetController()->GetTextResource();
    return {ToQt(texts.GetText(TextKey{u"CHART_HOLD"})), ToQt(texts.GetText(TextKey{u"CHART_ZOOM_IN"})),
            ToQt(texts.GetText(TextKey{u"CHART_ZOOM_OUT"})), ToQt(texts.GetText(TextKey{u"CHART_SHOW_ALL"}))};
}

Plot& CTrendsView::GetPlot() const
{
    return m_chart->GetPlot();
}

void CTrendsView::SetControlData(const ViewData& values)
{
    CCustomViewBase::SetControlData(values);
    // One unavailable drawn parameter anywhere in the batch ends the lines.
    if (std::ranges::any_of(values, [](const ControlData& item) { return IsDrawn(item) && item.available == u"0"; }))
        GetPlot().EndLines();
    // Just the first item can become a point. This comes after EndLines, so a point from the same
    // batch starts a new line.
    if (!values.empty() && values.front().available == u"1" && IsDrawn(values.front()))
        Draw(values.front());
    EnableButton(PrintButton, !GetPlot().IsBlank());
}

// The handler also covers OnTrendValue, so a standard exception from the derived view ends the
// lines too.
void CTrendsView::Draw(const ControlData& item)
try {
    OnTrendValue(TextToULong(item.tag), CConversions::to_double(item.value.value_or(u"")), item.unit.value_or(u""));
} catch (const std::exception&) {
    GetPlot().EndLines(); // It isn't a number.
}

void CTrendsView::OnReadMissed()
{
    GetPlot().EndLines();
}

void CTrendsView::Deactivate()
{
    CCustomViewBase::Deactivate();
    GetPlot().EndLines(); // Only the shown page reads its values.
}

// Finds the first analog display whose tag is the printed id. Other kinds of controls fail the
// cast and are skipped.
std::optional<double> CTrendsView::GetShownValue(std::uint32_t parameterId) const
{
    for (const auto& [id, control] : GetControls()) {
        const auto* const display = dynamic_cast<const CFdtAnalogDisplayControl*>(control);
        if (display && display->GetTag() == PrintNumber(parameterId))
            return display->GetCurrentValue();
    }
    return std::nullopt;
}

void CTrendsView::FillReportData(Xml::Node& report)
{
    report.SetAttribute(Ui::Attribute::GraphFileName, m_chart->SaveImage(GetCore()));
}

// The order sets the channel numbers that OnTrendValue uses: 0 is the set point, 1 is the
// position.
void CApSpTrendsView::SetupChannels(Plot& plot)
{
    const Plot::Axis percent{.title = u"%"_qs};
    plot.AddChannel({.title = u"SP"_qs, .colour = red, .style = Plot::Style::Dashed, .valueAxis = percent});
    plot.AddChannel({.title = u"AP"_qs, .colour = blue, .valueAxis = percent});
}

void CApSpTrendsView::FollowUnit(const std::u16string& unit)
{
    // An empty unit leaves the stored one untouched. Otherwise the exchange stores the new unit
    // and compares it with the former one, so a repeated unit doesn't clear the plot.
    if (unit.empty() || unit == std::exchange(m_setPointUnit, unit))
        return;
    // An axis takes its start and its span. With 4 and 16, a set point of 12 mA lies at (12 - 4) /
    // 16, the height of 50 % for the position.
    const bool isCurrent = unit == GetController()->GetTextResource().GetText(TextKey{u"vSpUnit_39_EnumDescr"});
    GetPlot().Clear(); // The values so far are in the former unit.
    // A current of 4 to 20 mA stands for 0 to 100 %, so both lines still meet.
    GetPlot().SetValueAxis(0, isCurrent ? Plot::Axis{ToQt(unit), 4, 16} : Plot::Axis{ToQt(unit)});
}

void CApSpTrendsView::OnTrendValue(std::uint32_t parameterId, double value, const std::u16string& unit)
{
    if (parameterId == Ui::Parameter::SetPoint) {
        FollowUnit(unit);
        m_isPositionDue = true;
    }
    // An answer of the device holds both, the set point first. Drawn with the position that the page still shows, it
    // would make the valve look slow.
    if (parameterId != Ui::Parameter::ActualPosition || !std::exchange(m_isPositionDue, false))
        return;
    GetPlot().AppendNow(1, value);
    if (const auto shown = GetShownValue(Ui::Parameter::SetPoint))
        GetPlot().AppendNow(0, *shown);
}

void CTemperatureTrendView::SetupChannels(Plot& plot)
{
    plot.AddChannel({.title = u"Temperature"_qs, .colour = red});
    // The channel has to exist before its axis is fitted.
    FollowUnit();
}

void CTemperatureTrendView::FollowUnit()
{
    const std::u16string unit = GetCore().GetTextProperty(Ui::Property::TemperatureUnit);
    if (unit == std::exchange(m_unit, unit))
        return;
    const bool isFahrenheit = unit == GetController()->GetTextResource().GetText(TextKey{u"degF"});
    GetPlot().Clear(); // The values so far are in the former unit.
    // Both ranges cover the same temperatures: -76 to 194 °F is -60 to 90 °C.
    GetPlot().SetValueAxis(0, isFahrenheit ? Plot::Axis{ToQt(unit), -76, 270} : Plot::Axis{ToQt(unit), -60, 150});
}

// The first temperature isn't drawn. Other parameters return before the exchange, so they don't
// use up the flag.
void CTemperatureTrendView::OnTrendValue(std::uint32_t parameterId, double value, const std::u16string&)
{
    if (parameterId != Ui::Parameter::Temperature || std::exchange(m_isFirstValue, false))
        return;
    // Has to come before the point is added, or a change of unit would clear that point as well.
    FollowUnit();
    GetPlot().AppendNow(0, value);
}

} // namespace Online
