#include "core/reports/PdfReportGenerator.h"
#include "core/reports/ReportTypes.h"
#include "device_model/PrimitiveParameter.h"
#include "platform/files/NativePath.h"
#include "platform/text/Characters.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/TestMachine.h"
#include "tests/core/WorkerFixture.h"
#include "tests/platform/TemporaryFolder.h"

using namespace testing;

namespace {

/// Returns "trends(parameter(label=Setpoint, value=0.5), date=today)", for example. Attributes come first.
std::string Outline(const Xml::Node& node)
{
    std::string text = ToUtf8(node.Name());
    if (node.FirstChild() && !node.FirstChild().IsElement())
        return text + "=" + ToUtf8(node.InnerText());
    std::vector<std::string> parts;
    for (std::size_t i = 0; i < node.AttributeCount(); ++i)
        parts.push_back(ToUtf8(node.AttributeAt(i).Name()) + "=" + ToUtf8(node.AttributeAt(i).Value()));
    std::ranges::transform(node.Children(), std::back_inserter(parts), Outline);
    for (std::size_t i = 0; i < parts.size(); ++i)
        text += (i == 0 ? "(" : ", ") + parts[i];
    return parts.empty() ? text : text + ")";
}

class ReportTests : public WorkerFixture
{
public:
    ReportTests()
    {
        m_files.Write("chart.png", "any picture");
        TestMachine().onRunProgram = [this](const auto& run) { return m_convert(run); };
        IVirtualMemory& online = m_worker->GetDevice().GetDataSet(DataSetId::Online);
        for (const std::int32_t id : online.GetRegisteredParameterIds()) {
            if (const CPrimitiveParameter* const parameter = online.FindPrimitiveParameter(id))
                online.SetParameterRawValue(id, parameter->GetRawValue()); // as if it had been read
        }
    }
    ~ReportTests() override { TestMachine().onRunProgram = nullptr; }

    /// Rows as in a report, without language texts.
    std::string Rows(std::string_view element, std::initializer_list<std::int32_t> ids) const
    {
        std::string rows;
        for (const std::int32_t id : ids) {
            const CPrimitiveParameter& parameter = m_dataSet.GetPrimitiveParameter(id);
            rows += std::string(element) + "(label=##" + ToUtf8(parameter.GetName()) +
                    "_Label, value=" + ToUtf8(Trim(parameter.GetEngineeringValue()));
            rows += parameter.GetUnit().empty() ? ", unit), " : ", unit=" + ToUtf8(parameter.GetUnit()) + "), ";
        }
        return rows;
    }

    Text Request(std::string_view attributes, std::string_view content = {}) const
    {
        return FromUtf8("<ReportControlData " + std::string(attributes) + ">" + std::string(content) +
                        "</ReportControlData>");
    }

    const TemporaryFolder m_files;
    const std::string m_chart = m_files.Path() / "chart.png";
    const IVirtualMemory& m_dataSet = m_worker->GetDevice().GetDataSet(DataSetId::Online);
    const CPdfReportGenerator m_generator{
        CombinePath(GetModuleDirectory(reinterpret_cast<const void*>(&Outline)), u"ReportTemplates"), m_dataSet};
    std::function<std::optional<int>(const FakeHostSystem::ProgramRun&)> m_convert = [](const auto& run) {
        return HostSystem().RunProgram(run.program, run.arguments, std::chrono::minutes(1));
    };
};

} // namespace

TEST_F(ReportTests, DataOfEachReport)
{
    const std::string graph = "GraphFileName='" + m_chart + "'";
    const struct
    {
        std::string request;
        std::string title;
        std::string data;
        std::string content = {};
    } cases[] = {
        {"viewId='1005020' " + graph, "Operation Trend",
         "trends(" + Rows("parameter", {79, 4}) +
             "title=Operation Trend, graph(title=Operation Trend, file=" + m_chart + "), date=today)"},
        {"viewId='1005021'", "Temperature Trend",
         "trends(" + Rows("parameter", {67}) +
             "title=Temperature Trend, graph(title=Temperature Trend, file), date=today)"},
        {"viewId='2000100' " + graph, "Travel Histogram",
         "travel(title=Travel Histogram(%), " + Rows("histogram", {373, 378, 374, 379, 375, 380, 376, 381, 377, 382}) +
             "travelTrend(title=Travel Histogram, travelGraph=" + m_chart + "), date=today)"},
        {"viewId='2000101' " + graph, "Temperature Histogram",
         "temp(parameterGroup(groupTitle=Temperature Histogram(%), " +
             Rows("parameter", {347, 354, 348, 355, 349, 356, 350, 357, 351, 358, 352, 359, 353}) +
             "), parameterGroup(groupTitle=Temperature Histogram(Hours), " +
             Rows("parameter", {360, 367, 361, 368, 362, 369, 363, 370, 364, 371, 365, 372, 366}) +
             "), trend(title=Temperature Histogram, Graph=" + m_chart + "))"},
        {"viewId='2000003' GridReportData='&lt;log>&lt;date>now&lt;/date>&lt;/log>'", "Error Event Log",
         "log(date=now)"},
        {"viewId='2000103' GridReportData='&lt;log/>'", "Event Log", "log"},
        {"viewId='3000000' TestType='6' baselineImage='" + m_chart + "'", "Trace Test",
         "compare(graph(imageFile=" + m_chart + ", title=Baseline), graph(imageFile=, title=Current), date=today)"},
        {"viewId='3000000' TestType='5'", "PST Normal Test",
         "compare(graph(imageFile=, title=Baseline), graph(imageFile=, title=Current, "
         "result(label=Dead time, value=0.4, unit=s), result(label=Result, value=##VALUE_NOT_READ, unit)), date=today)",
         "<currentResult label='Dead time' value='0.4' unit='s'/><currentResult label='Result' value='' unit=''/>"},
    };
    for (const auto& [request, title, data, content] : cases) {
        const Report report = BuildReport(Request(request, content), m_dataSet, u"today");
        EXPECT_EQ(ToUtf8(report.title), title);
        std::string expected = data;
        for (std::size_t i; (i = expected.find(", )")) != std::string::npos;)
            expected.erase(i, 2);
        EXPECT_EQ(Outline(report.data.DocumentElement()), expected);
    }
}

TEST_F(ReportTests, PdfFileHasAllThatIsReported)
{
    IVirtualMemory& online = m_worker->GetDevice().GetDataSet(DataSetId::Online);
    CPrimitiveParameter& tag = online.GetPrimitiveParameter(ParameterIds::tag);
    tag.SetFromEngineeringValue(u"FV7 <&\">");
    tag.GetValueWrapper().CommitEdit();
    std::string entries;
    for (int i = 1; i <= 100; ++i)
        entries += "<eventLog><ticks>" + std::to_string(i) + "s</ticks><message>Motor &amp; valve</message></eventLog>";
    Xml::Document request = Xml::Parse(Request("viewId='2000003'")).document;
    // A log with the same name as its report has no heading.
    for (const auto& [title, continuation] : {std::pair("Log", "Log (continued)"), {"Error Event Log", "Page 2"}}) {
        const std::string log = "<log><eventLogTitle>" + std::string(title) + "</eventLogTitle>" + entries + "</log>";
        request.DocumentElement().SetAttribute(u"GridReportData", FromUtf8(log));

        const std::filesystem::path pdf = m_generator.CreateReport(request.ToXml()).file;
        EXPECT_EQ(pdf.parent_path(), TestMachine().GetFolder(KnownFolder::Documents) / "Varnet Zorvik/ZV-Q50");
        EXPECT_THAT(pdf.filename(), MatchesRegex("Error Event Log ....-..-.. ..-..-..( \\(2\\))?\\.pdf"));
        EXPECT_EQ(HostSystem().RunProgram("pdftotext", {u"-layout", PathText(pdf), m_files / u"text"}), 0);
        const std::string text = m_files.Read("text");
        for (const char* expected : {"FV7 <&\">", "100s", "Motor & valve", continuation, "Page 3 of 3"})
            EXPECT_THAT(text, HasSubstr(expected));
    }
}

TEST_F(ReportTests, FailureLeavesNoFile)
{
    const auto writeHalf = [](const auto& run, std::optional<int> exitCode) {
        std::ofstream(NativePath(run.arguments[1])) << "half";
        return exitCode;
    };
    const std::string good = "viewId='1005021'";
    const struct
    {
        std::string request;
        decltype(m_convert) convert;
    } cases[] = {
        {"viewId='7'", m_convert},
        {"GraphFileName='a.png'", m_convert},
        {"viewId='3000000' TestType='7'", m_convert},
        {"viewId='3000000'", m_convert},
        {"viewId='3000000' TestType='6' valveFolder='/that of another valve'", m_convert},
        {"viewId='2000003'", m_convert},
        {good + " GraphFileName='" + m_chart + ".missing'", m_convert},
        {good, [&](const auto& run) { return writeHalf(run, 1); }},
        {good, [&](const auto& run) { return writeHalf(run, std::nullopt); }},
        {good, [](const auto&) { return 0; }},
        {good, [&](const auto& run) { return writeHalf(run, 0); }}, // The disk is full.
    };
    const std::filesystem::path reports = TestMachine().GetFolder(KnownFolder::Documents);
    for (const auto& [request, convert] : cases) {
        std::filesystem::remove_all(reports);
        TestMachine().programRuns.clear();
        m_convert = convert;
        EXPECT_ANY_THROW(m_generator.CreateReport(Request(request))) << request;
        for (const auto& file : std::filesystem::recursive_directory_iterator(TestMachine().root.Path()))
            EXPECT_NE(file.path().extension(), ".pdf") << request;
        for (const auto& run : TestMachine().programRuns)
            EXPECT_FALSE(FileExists(run.arguments[0])) << request;
    }
}
