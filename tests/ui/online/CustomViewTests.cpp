#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/xml/Document.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/ManualClock.h"
#include "tests/support/WaitFor.h"
#include "tests/ui/EditModelFixture.h"
#include "ui/online/EditModel.h"
#include "ui/online/views/ChartControl.h"
#include "ui/online/views/CustomView.h"
#include "ui/online/views/EventLogView.h"

#include <QLabel>
#include <QTreeWidget>
#include <filesystem>
#include <gmock/gmock.h>

using namespace std::chrono_literals;
using namespace testing;
using namespace Online;

namespace {

constexpr std::int32_t operationTrend = 1005020, temperatureTrend = 1005021, errorLog = 2000003, testLog = 2000103,
                       travelHistogram = 2000100, temperatureHistogram = 2000101;

/// The pages with content of their own, and the data that the core sends them.
class CustomViewTests : public EditModelFixture<CEditModel>
{
protected:
    CustomViewTests()
    {
        m_core->properties[u"IsIdentityCheckNeeded"] = Text(u"0");
        m_core->properties[u"IsConsistencyUploadNeeded"] = Text(u"0");
        m_core->properties[u"CyclicTimeInterval"] = 20;
        m_core->information = u"<DTMInfo state='Online' userLevel='planningEngineer'/>";
        m_controller.ApplyDtmInfo(m_core->information);
        Start();
    }

    CApplicationViewBase& Open(std::int32_t viewId, std::u16string_view controls = {})
    {
        m_core->viewLayouts[viewId] =
            Format(u"<L><ApplicationArea><GenericView viewId='%d' layoutManager='SingleColumnLayout'>%s</GenericView>"
                   u"</ApplicationArea></L>",
                   viewId, controls);
        m_controller.ActivateView(viewId);
        ProcessEvents();
        return *m_controller.GetActiveView();
    }

    template <typename Control>
    static Control& Find(const CApplicationViewBase& view, std::int32_t controlId)
    {
        return dynamic_cast<Control&>(*view.FindControl(controlId));
    }
    /// Returns the chart's points as "x y" or only as "y".
    static std::string GetPoints(const CApplicationViewBase& view, std::int32_t chart, std::size_t channel, bool withX)
    {
        std::string points;
        for (const QPointF point : Find<CFdtiPlotControl>(view, chart).GetPlot().GetChannel(channel).points)
            points += (withX ? QString("%1 %2, ").arg(point.x()).arg(point.y()) : QString("%1, ").arg(point.y()))
                          .toStdString();
        return points;
    }
    static std::string GetRows(const CApplicationViewBase& view, std::int32_t list, int cells)
    {
        const auto& control = Find<CFdtListViewControl>(view, list);
        std::string rows;
        for (int row = 0; row < control.GetRowCount(); ++row) {
            for (int cell = 0; cell < cells; ++cell)
                rows += ToUtf8(control.GetCell(row, cell)) + "|";
            rows += "\n";
        }
        return rows;
    }

    /// Returns the enabled buttons of the page.
    static std::string GetPageButtons(const CApplicationViewBase& view)
    {
        QStringList texts;
        for (const auto* button : view.findChildren<QPushButton*>()) {
            if (button->isEnabled())
                texts << button->text();
        }
        return texts.join(", ").toStdString();
    }
};

} // namespace

TEST_F(CustomViewTests, AskForTheirDataWhenTheyAreOpened)
{
    const struct
    {
        std::int32_t viewId;
        const char* buttons;
    } cases[] = {
        {operationTrend, ""},
        {temperatureTrend, ""},
        {errorLog, ""},
        {testLog, ""},
        {travelHistogram, "Reset Travel Histogram"},
        {temperatureHistogram, "Reset Temp Histogram"},
    };
    for (const auto& [viewId, buttons] : cases) {
        m_core->TakeCalls();
        const CApplicationViewBase& view = Open(viewId);
        EXPECT_THAT(m_core->TakeCalls(), Contains("RefreshCustomView=" + std::to_string(viewId)));
        EXPECT_EQ(GetPageButtons(view), buttons) << viewId;
    }
    EXPECT_EQ(GetPageButtons(Open(2000102)), "") << "an ordinary page";
}

TEST_F(CustomViewTests, TrendsDrawTheValuesOfTheirPage)
{
    ManualClock clock;
    const auto notify = [this](const char16_t* attributes) {
        m_core->viewData = Format(u"<ControlData %s/>", attributes);
        Notify(UpdateCode::ValueRefreshed,
               std::u16string(Xml::Parse(m_core->viewData).document.DocumentElement().GetAttribute(u"tag")));
    };
    const CApplicationViewBase& operation =
        Open(operationTrend, u"<FdtAnalogDisplayControl controlId='1' tag='79'/>"
                             u"<FdtAnalogDisplayControl controlId='2' tag='4'/><FdtNumericControl tag='67'/>");
    constexpr std::int32_t operationChart = 19003;
    notify(u"tag='79' available='0' value='0'");
    EXPECT_EQ(GetPageButtons(operation), "");
    notify(u"tag='4' available='1' value='  12.5'"); // the position begins, and has no set point beside it yet
    EXPECT_EQ(GetPoints(operation, operationChart, 0, false), "");
    EXPECT_EQ(GetPageButtons(operation), "");
    notify(u"tag='79' available='1' value='  60.0'");
    notify(u"tag='4' available='1' value='59.5'"); // of the same answer
    notify(u"tag='4' available='1' value='59.5'");
    EXPECT_EQ(GetPageButtons(operation), "Print PDF Report");
    notify(u"tag='79' available='0' value='99'");
    notify(u"tag='79' available='1' value='no number'");
    notify(u"tag='67' available='1' value='20'");
    notify(u"tag='79' available='1' value='61'");
    notify(u"tag='4' available='1' value='60.5'");
    EXPECT_EQ(GetPoints(operation, operationChart, 0, false), "60, 61, ");
    EXPECT_EQ(GetPoints(operation, operationChart, 1, false), "12.5, 59.5, 60.5, ");

    // The line was interrupted. A slow answer continues it.
    const auto& gaps = Find<CFdtiPlotControl>(operation, operationChart).GetPlot().GetChannel(1).gaps;
    EXPECT_THAT(gaps, ElementsAre(2));
    clock.Advance(1min);
    notify(u"tag='79' available='1' value='61'");
    notify(u"tag='4' available='1' value='61'");
    EXPECT_THAT(gaps, ElementsAre(2));

    const CApplicationViewBase& temperature =
        Open(temperatureTrend, u"<FdtAnalogDisplayControl controlId='1' tag='67'/>");
    notify(u"tag='67' available='1' value='20'"); // the first may be an old one
    notify(u"tag='67' available='1' value='21'");
    EXPECT_EQ(GetPoints(temperature, 19004, 0, false), "21, ");
}

TEST_F(CustomViewTests, TrendsHaveGapsWhereTheDeviceWasNotAsked)
{
    m_core->viewData = u"<ControlData tag='67' parameterID='67' available='1' refreshing='1' value='20'/>";
    const auto open = [this]() -> const auto&
    {
        return Open(temperatureTrend, u"<FdtAnalogDisplayControl controlId='1' tag='67'/>");
    };
    const CApplicationViewBase& view = open();
    const Plot::Channel& line = Find<CFdtiPlotControl>(view, 19004).GetPlot().GetChannel(0);
    const auto hasEnded = [&] { return !line.gaps.empty() && line.gaps.back() == line.points.size(); };
    const std::pair<const char*, std::function<void()>> pauses[] = {
        {"a test of another window has the device",
         [&] {
             m_core->properties[u"IsDeviceBusy"] = Text(u"1");
             EXPECT_TRUE(WaitFor(hasEnded));
             m_core->properties[u"IsDeviceBusy"] = Text(u"0");
         }},
        {"the user is asked something",
         [&] { EXPECT_TRUE(m_controller.GetDispatcher().Handle([&] { return WaitFor(hasEnded); })); }},
        {"another page is shown",
         [&] {
             Open(errorLog);
             EXPECT_TRUE(hasEnded());
             open();
         }},
        {"the device is being checked",
         [&] {
             Notify(UpdateCode::IdentityCheckStarted);
             EXPECT_TRUE(WaitFor(hasEnded));
         }},
    };
    for (const auto& [name, pause] : pauses) {
        SCOPED_TRACE(name);
        Notify(UpdateCode::ValueRefreshed, u"67");
        ASSERT_FALSE(line.points.empty() || hasEnded());
        pause();
    }
}

TEST_F(CustomViewTests, TemperatureAxesHaveTheUnitOfTheirValues)
{
    const CApplicationViewBase& view = Open(temperatureTrend, u"<FdtAnalogDisplayControl controlId='1' tag='67'/>");
    const Plot::Axis& trend = Find<CFdtiPlotControl>(view, 19004).GetPlot().GetChannel(0).valueAxis;
    EXPECT_EQ(trend.title, "");
    // The unit is read with the first value.
    m_core->properties[u"vTempUnit"] = Text(u"degF");
    m_core->viewData = u"<ControlData tag='67' available='1' value='70'/>";
    Notify(UpdateCode::ValueRefreshed, u"67");
    Notify(UpdateCode::ValueRefreshed, u"67");
    EXPECT_EQ(trend.title, "degF");
    EXPECT_GT(trend.GetMaximum(), 190); // 90 degrees Celsius
    EXPECT_EQ(Find<CFdtiPlotControl>(Open(temperatureHistogram), 19002).GetPlot().GetXAxis().title, "degC");
}

TEST_F(CustomViewTests, SetPointHasAnAxisInItsOwnUnit)
{
    const CApplicationViewBase& view = Open(operationTrend, u"<FdtAnalogDisplayControl controlId='1' tag='79'/>"
                                                            u"<FdtAnalogDisplayControl controlId='2' tag='4'/>");
    const Plot& plot = Find<CFdtiPlotControl>(view, 19003).GetPlot();
    const auto notify = [this](const char16_t* id, const char16_t* value, const char16_t* unit) {
        m_core->viewData = Format(u"<ControlData tag='%s' available='1' value='%s' unit='%s'/>", id, value, unit);
        Notify(UpdateCode::ValueRefreshed, id);
    };
    notify(u"79", u"50", u"%");
    notify(u"4", u"50", u"%");
    EXPECT_EQ(plot.GetChannel(0).valueAxis.title, "%");
    EXPECT_EQ(GetPoints(view, 19003, 0, false), "50, ");

    notify(u"79", u"12", m_controller.GetTextResource().GetText(u"vSpUnit_39_EnumDescr").c_str());
    notify(u"4", u"50", u"%");
    EXPECT_EQ(GetPoints(view, 19003, 0, false), "12, ");
    const Plot::Axis& axis = plot.GetChannel(0).valueAxis;
    EXPECT_EQ(std::pair(axis.minimum, axis.GetMaximum()), std::pair(4.0, 20.0));
    EXPECT_EQ(plot.GetChannel(1).valueAxis.title, "%");
}

TEST_F(CustomViewTests, HistogramTakesWhatIsMeantForIt)
{
    constexpr std::int32_t travelChart = 19001, temperatureChart = 19002;
    const CApplicationViewBase& travel = Open(travelHistogram);
    const CApplicationViewBase& temperature = Open(temperatureHistogram);
    const auto send = [this](std::int32_t viewId, const char16_t* points) {
        Notify(UpdateCode::HistogramData,
               Format(u"<GraphData viewId='%d'><Channel1>%s</Channel1></GraphData>", viewId, points));
    };

    send(travelHistogram, u"<StepValue x='0' y='2.5'/><StepValue x='10' y='2.5'/><StepValue/>");
    EXPECT_EQ(GetPoints(travel, travelChart, 0, true), "0 2.5, 10 2.5, 0 0, ");
    EXPECT_EQ(GetPoints(temperature, temperatureChart, 0, true), "");
    EXPECT_THAT(GetPageButtons(travel), HasSubstr("Refresh Histogram"));
    EXPECT_THAT(GetPageButtons(temperature), Not(HasSubstr("Refresh Histogram")));

    // Even damaged data enable the button again.
    send(temperatureHistogram, u"<StepValue x='1' y='2'/><StepValue x='many' y='2'/><StepValue x='3' y='2'/>");
    EXPECT_EQ(GetPoints(temperature, temperatureChart, 0, true), "1 2, ");
    EXPECT_THAT(GetPageButtons(temperature), HasSubstr("Refresh Histogram"));

    Notify(UpdateCode::HistogramData, u"<GraphData viewId='2000100' available='0'/>");
    EXPECT_EQ(GetPoints(travel, travelChart, 0, true), "");
    EXPECT_EQ(GetPageButtons(travel), "Refresh Histogram, Reset Travel Histogram");

    m_core->TakeCalls();
    EXPECT_THAT(Press(CCustomViewBase::RefreshButton),
                Contains("RefreshCustomView=" + std::to_string(temperatureHistogram)));
    EXPECT_EQ(GetPoints(temperature, temperatureChart, 0, true), "");
    EXPECT_THAT(GetPageButtons(temperature), Not(HasSubstr("Refresh Histogram")));
}

TEST_F(CustomViewTests, LogsShowTheirRowsAndPrintThem)
{
    constexpr std::int32_t baselineList = 19007, testList = 19006, errorList = 19005;
    const CApplicationViewBase& tests = Open(testLog);
    const CApplicationViewBase& errors = Open(errorLog);
    const auto send = [this](std::int32_t viewId, std::int32_t listId, const char16_t* rows) {
        Notify(UpdateCode::DeviceRecords, Format(u"<GridView viewId='%d'><GridControl controlId='%d'><GirdRows>%s"
                                                 u"</GirdRows></GridControl></GridView>",
                                                 viewId, listId, rows));
    };

    send(testLog, testList, u"<row value='1,5s,6.5,0.5,Passed'/>");
    EXPECT_EQ(GetRows(tests, testList, 5), "1|5s|6.5|0.5|Passed|\n");
    send(testLog, baselineList, u"<row value='0,,6.2'/><row value='1,2,3,4,5,6'/><row value=''/>");
    EXPECT_EQ(GetRows(tests, baselineList, 5), "0||6.2|||\n1|2|3|4|5|\n|||||\n");
    EXPECT_EQ(Find<CFdtListViewControl>(tests, baselineList).findChild<QTreeWidget*>()->columnCount(), 5);
    EXPECT_EQ(GetPageButtons(tests), "Refresh Event Log, Print PDF Report");
    EXPECT_EQ(GetPageButtons(errors), "");

    send(errorLog, errorList, u"<row value='1h,Travel &lt; 5 &amp; falling'/>");
    const auto calls = Press(CCustomViewBase::PrintButton);
    const auto call =
        std::ranges::find_if(calls, [](const auto& text) { return text.starts_with("PrintZVQ50Report="); });
    ASSERT_NE(call, calls.end());
    const Xml::Node request = Xml::Parse(FromUtf8(call->substr(call->find('=') + 1))).document.DocumentElement();
    EXPECT_EQ(request.GetAttribute(u"viewId"), u"2000003");
    const Xml::Document log = Xml::Parse(request.GetAttribute(u"GridReportData")).document;
    ASSERT_TRUE(log);
    EXPECT_EQ(log.SelectNodes(u"/log/eventLog").size(), 1);
    EXPECT_EQ(log.SelectSingleNode(u"/log/eventLog/message").InnerText(), u"Travel < 5 & falling");

    Press(CCustomViewBase::RefreshButton);
    EXPECT_EQ(GetPageButtons(errors), "");
    EXPECT_EQ(GetRows(errors, errorList, 2), "");
}

TEST_F(CustomViewTests, StatusTextOfALogEndsOnAnyPage)
{
    const auto isShown = [this] {
        const auto labels = m_window->findChildren<QLabel*>();
        return std::ranges::find(labels, "Receiving the log data.", &QLabel::text) != labels.end();
    };
    Open(errorLog);
    Notify(UpdateCode::BusyText, u"Receiving the log data.");
    EXPECT_TRUE(isShown());
    Open(travelHistogram); // before the log has arrived
    Notify(UpdateCode::BusyText);
    EXPECT_FALSE(isShown());
}

TEST_F(CustomViewTests, ChartsLeaveNoPicturesBehind)
{
    const TemporaryFolder folder;
    Open(travelHistogram);
    Notify(UpdateCode::HistogramData, u"<GraphData viewId='2000100'/>");
    for (const char* name : {"first.png", "second.png"}) {
        m_core->properties[u"TempImageFileName"] = Text(PathText(folder.Path() / name));
        const auto calls = Press(CCustomViewBase::PrintButton);
        EXPECT_THAT(calls, Contains(HasSubstr(name)));
        EXPECT_TRUE(exists(folder.Path() / name));
    }
    EXPECT_FALSE(exists(folder.Path() / "first.png"));
    m_controller.RemoveView(travelHistogram);
    ProcessEvents();
    EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
}
