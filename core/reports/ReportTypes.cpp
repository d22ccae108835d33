/*
 * Turns the request of a window into a Report with title, stylesheet name, XML data, pictures and
 * completeness. BuildReport parses the request first. Without a control's element, the whole
 * document is the data. Otherwise the view's id selects a row of reportTypes: either the control
 * has supplied the data as XML in an attribute, or the row's function fills a CReportWriter. That
 * writer takes values from the data set and texts and picture names from the request. It gathers
 * pictures and completeness while the function runs, so they are read afterwards.
 */
#include "core/reports/ReportTypes.h"

#include "core/ValueText.h"
#include "core/reports/DirManager.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/ReportNames.h"
#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "positioner/ParameterIds.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XmlBuilder.h"

#include <algorithm>

namespace {

using namespace ParameterIds;

/// Writes the data of a report and collects the names of its pictures.
class CReportWriter
{
public:
    CReportWriter(const IVirtualMemory& dataSet, const Xml::Node& request, std::u16string_view title,
                  std::u16string_view date)
        : m_dataSet(dataSet), m_request(request), m_title(title), m_date(date)
    {
    }

    std::u16string_view GetTitle() const { return m_title; }

    void Open(std::u16string_view name) { m_builder.AddElement(name); }
    void Close() { m_builder.CloseElement(); }
    void AddText(std::u16string_view name, std::u16string_view text)
    {
        Open(name);
        m_builder.SetText(text);
        Close();
    }
    void AddDate() { AddText(u"date", m_date); }

    // Writes the parameter as an element with label, value and unit. A single value that is
    // unknown or earlier makes the whole report incomplete, and later good values can't undo that.
    void AddParameter(std::u16string_view name, std::int32_t id)
    {
        const CPrimitiveParameter& parameter = m_dataSet.GetPrimitiveParameter(id);
        const ValueText text = GetValueText(parameter);
        Open(name);
        if (text.isEarlier)
            m_builder.SetAttribute(u"isEarlier", 1);
        AddText(u"label", GetLanguageText(parameter.GetLabelKey()));
        AddText(u"value", text.value);
        AddText(u"unit", text.unit);
        m_isComplete = m_isComplete && text.isKnown && !text.isEarlier;
        Close();
    }
    /// Adds the bins in pairs, as a template shows two in a row: the first of each half, then the second of each half.
    void AddBins(std::u16string_view name, std::int32_t firstId, int count)
    {
        // Rounding up gives the first half the extra bin of an odd count. Ten bins come out as 0,
        // 5, 1, 6 and so on up to 4, 9. For 13 bins, half is 7, and the order is 0, 7, 1, 8 and so
        // on up to 5, 12, 6.
        const int half = (count + 1) / 2;
        for (int bin = 0; bin < half; ++bin) {
            AddParameter(name, firstId + bin);
            // With an odd count, the last bin of the first half has no partner: for 13 bins, 6 + 7
            // would be one past the end.
            if (bin + half < count)
                AddParameter(name, firstId + bin + half);
        }
    }

    /// Returns the picture file that an attribute of the request names, and adds it to the report's pictures.
    std::u16string TakePicture(std::u16string_view attribute)
    {
        const std::u16string file(m_request.GetAttribute(attribute));
        // An empty name adds no picture, but the caller still writes the empty text into the XML.
        if (!file.empty())
            m_pictures.push_back(NativePath(file));
        return file;
    }
    // Writes one graph with its picture and title, then one result for each element of the given
    // name in the request. The values come from the request, not from the data set.
    void AddGraph(std::u16string_view title, std::u16string_view imageAttribute, std::u16string_view resultElement)
    {
        Open(u"graph");
        m_builder.SetAttribute(u"imageFile", TakePicture(imageAttribute));
        AddText(u"title", title);
        for (const Xml::Node& result : m_request.SelectNodes(resultElement)) {
            const std::u16string value(result.GetAttribute(Ui::Attribute::Value));
            Open(u"result");
            AddText(u"label", result.GetAttribute(Ui::Attribute::Label));
            // An empty value is replaced by the text for unread values, and its unit is dropped,
            // so that no unit stands beside that text.
            AddText(u"value", value.empty() ? GetUnreadText() : value);
            AddText(u"unit", value.empty() ? u"" : result.GetAttribute(Ui::Attribute::Unit));
            Close();
        }
        Close();
    }
    /// Throws when the window shows the tests of another valve than the connected one, whose name the report will bear.
    void RequireValve() const
    {
        // A request that names no folder passes. Otherwise the folder must match, as text, the one
        // derived from the data set at this moment.
        const std::u16string_view folder = m_request.GetAttribute(Ui::Attribute::ValveFolder);
        if (!folder.empty() && folder != PathText(GetTestResponseFolder(m_dataSet)))
            throw CBaseException(GetLanguageText(TextKey{u"REPORT_OF_FORMER_DEVICE"}), {});
    }

    std::u16string GetXml() const { return m_builder.GetXml(); }
    const std::vector<std::filesystem::path>& GetPictures() const { return m_pictures; }
    /// Returns whether all values were known and up to date.
    bool IsComplete() const { return m_isComplete; }

private:
    const IVirtualMemory& m_dataSet;
    const Xml::Node m_request;
    // The title and the date are only views, so their texts must outlive the writer. Titles come
    // from literals, and the date belongs to the caller of BuildReport.
    const std::u16string_view m_title;
    const std::u16string_view m_date;
    CXmlBuilder m_builder;
    std::vector<std::filesystem::path> m_pictures;
    bool m_isComplete = true;
};

// Puts the parameters, the title, the graph and the date into one root element. The graph is
// closed before the date is added, so the date belongs to the root. The root itself is still open
// on return, as with the other writing functions.
void WriteTrends(CReportWriter& writer, std::initializer_list<std::int32_t> parameters)
{
    writer.Open(u"trends");
    for (const std::int32_t id : parameters)
        writer.AddParameter(u"parameter", id);
    writer.AddText(u"title", writer.GetTitle());
    writer.Open(u"graph");
    writer.AddText(u"title", writer.GetTitle());
    writer.AddText(u"file", writer.TakePicture(Ui::Attribute::GraphFileName));
    writer.Close();
    writer.AddDate();
}

void WriteOperationTrend(CReportWriter& writer)
{
    WriteTrends(writer, {vSp, vApValue});
}

void WriteTemperatureTrend(CReportWriter& writer)
{
    WriteTrends(writer, {vTemp});
}

void WriteTravelHistogram(CReportWriter& writer)
{
    writer.Open(u"travel");
    writer.AddText(u"title", u"Travel Histogram(%)");
    // The ids of the ten bins must be consecutive, because AddBins counts up from the first one.
    writer.AddBins(u"histogram", lvTvlHistogramPercent00, 10);
    writer.Open(u"travelTrend");
    writer.AddText(u"title", writer.GetTitle());
    writer.AddText(u"travelGraph", writer.TakePicture(Ui::Attribute::GraphFileName));
    writer.Close();
    writer.AddDate();
}

void WriteTemperatureHistogram(CReportWriter& writer)
{
    constexpr int binCount = 13;
    writer.Open(u"temp");
    // The first entry spells out std::pair, which fixes the type for the braced second one. Each
    // pass writes a group of its own, with a title and 13 bins.
    for (const auto& [title, firstBin] : {std::pair(u"Temperature Histogram(%)", lvTempHistogramPercent00),
                                          {u"Temperature Histogram(Hours)", lvTempHistogramTime00}}) {
        writer.Open(u"parameterGroup");
        writer.AddText(u"groupTitle", title);
        writer.AddBins(u"parameter", firstBin, binCount);
        writer.Close();
    }
    writer.Open(u"trend");
    writer.AddText(u"title", writer.GetTitle());
    writer.AddText(u"Graph", writer.TakePicture(Ui::Attribute::GraphFileName));
}

void WriteComparison(CReportWriter& writer)
{
    // This comes before anything is written, so that a request for another valve ends without a
    // report.
    writer.RequireValve();
    writer.Open(u"compare");
    writer.AddGraph(u"Baseline", Ui::Attribute::BaselineImage, Ui::Element::BaselineResult);
    writer.AddGraph(u"Current", Ui::Attribute::CurrentGraphImage, Ui::Element::CurrentResult);
    writer.AddDate();
}

// Connects a view of the user interface with its stylesheet and the function that writes its data.
// A new kind of report needs a row in the table below.
struct ReportType
{
    std::uint32_t viewId;
    std::u16string_view title;
    std::u16string_view templateName;
    /// This is null when the control supplies the data.
    void (*write)(CReportWriter& writer);
};

// Both trends share a stylesheet, so their functions must produce the same structure. The title of
// the valve tests is empty here, because it depends on the test and comes from GetTestTitle.
constexpr ReportType reportTypes[] = {
    {Ui::Page::OperationTrend, u"Operation Trend", u"Trends.xlst", &WriteOperationTrend},
    {Ui::Page::TemperatureTrend, u"Temperature Trend", u"Trends.xlst", &WriteTemperatureTrend},
    {Ui::Page::ErrorLog, u"Error Event Log", u"ErrorEventLog.xlst", nullptr},
    {Ui::Page::StrokeTestLog, u"Event Log", u"EventLog.xlst", nullptr},
    {Ui::Page::TravelHistogram, u"Travel Histogram", u"TravelHistogram.xlst", &WriteTravelHistogram},
    {Ui::Page::TemperatureHistogram, u"Temperature Histogram", u"TemperatureHistogram.xlst",
     &WriteTemperatureHistogram},
    {Ui::Page::ValveTests, {}, u"CompareView.xlst", &WriteComparison},
};

// Finds the title by the number of the test in the request. The result stays valid after the
// return, because it views a literal and not the local table.
std::u16string_view GetTestTitle(const Xml::Node& request)
{
    using enum Ui::ValveTest;
    constexpr std::pair<Ui::ValveTest, std::u16string_view> titles[] = {
        {FullStroke, u"Full Stroke Time"},
        {NormalStep, u"Normal Step Test"},
        {LargeStep, u"Large Step Test"},
        {SmallStep, u"Small Step Test"},
        {BaselinePartialStroke, u"PST Base Test"},
        {NormalPartialStroke, u"PST Normal Test"},
        {Trace, u"Trace Test"},
    };
    const std::uint32_t type = CConversions::to_ulong(request.GetAttribute(Ui::Attribute::TestType));
    for (const auto& [test, title] : titles) {
        if (static_cast<std::uint32_t>(test) == type)
            return title;
    }
    // A number without a row ends the report here, rather than giving it an empty title.
    throw CBaseException(SourceLocation(), Text(Format(u"invalid test type %u", type)), Text());
}

} // namespace

Report BuildReport(std::u16string_view request, const IVirtualMemory& dataSet, std::u16string_view date)
{
    CXMLLoader& loader = GetXMLLoader();
    const Xml::Document document = loader.LoadFromString(request);
    const Xml::Node view = document.SelectSingleNode(u"//" + std::u16string(Ui::Element::ReportControlData));
    // Without the control's element, the request is itself the data of a parameter report. It
    // counts as complete when no DocumentVariable has a statusFlag attribute.
    if (!view)
        return {u"ZV-Q50 Parameters",
                u"ParametersDocument.xlst",
                document,
                {},
                document.SelectNodes(u"//DocumentVariable[@fdt:statusFlag]").empty()};

    const std::uint32_t viewId = CConversions::to_ulong(view.GetAttribute(Ui::Attribute::ViewId));
    const auto* const type = std::ranges::find(reportTypes, viewId, &ReportType::viewId);
    // The id comes from the request, so it may have no row. The check must precede each use of the
    // row.
    if (type == std::end(reportTypes))
        throw CBaseException(SourceLocation(), ErrorCode::InvalidKey, Format(u"%u", viewId));

    const std::u16string_view title = viewId == Ui::Page::ValveTests ? GetTestTitle(view) : type->title;
    // The attribute holds a whole XML document as text, which is parsed on its own. No value is
    // read from the data set, and isComplete keeps its default of true.
    if (!type->write)
        return {std::u16string(title),
                type->templateName,
                loader.LoadFromString(view.GetAttribute(Ui::Attribute::GridReportData)),
                {}};
    CReportWriter writer(dataSet, view, title, date);
    type->write(writer);
    // The writer is local, so the report gets a document parsed from its XML and a copy of its
    // picture list.
    return {std::u16string(title), type->templateName, loader.LoadFromString(writer.GetXml()), writer.GetPictures(),
            writer.IsComplete()};
}
