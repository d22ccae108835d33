#include "ui/compare/GraphView.h"

#include "platform/files/AtomicFile.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "runtime/XMLUtilities.h"

namespace Compare {

namespace {

/// The device records 60,000 samples at most. The window would stand still while it reads more.
constexpr std::uintmax_t largestFile = 8'000'000;

constexpr std::size_t targetChannel = 0;
constexpr std::size_t actualChannel = 1;

// The file: <GraphData xAxisMin="0" ...><TpChannel><data x="0" y="100"/>...</TpChannel><ApChannel/>
//             <Result id="766" value="1(Passed)"/>...</GraphData>
// Not every test has results, and older files hold none.

struct Axis
{
    std::u16string_view minimum;
    std::u16string_view span;
    CGraphView::Range usual;
};
constexpr Axis xAxis{u"xAxisMin", u"xAxisSpan", {0, 250}};
constexpr Axis targetAxis{u"tpAxisMin", u"tpAxisSpan", {-20, 140}};
constexpr Axis actualAxis{u"apAxisMin", u"apAxisSpan", {-20, 140}};

std::u16string Print(double value)
{
    return PrintNumber(value, std::chars_format::general, 18);
}

void WriteAxis(Xml::Node& graph, const Axis& names, const Plot::Axis& axis)
{
    graph.SetAttribute(names.minimum, Print(axis.minimum));
    graph.SetAttribute(names.span, Print(axis.span));
}

void WriteChannel(const Xml::Node& graph, std::u16string_view name, const std::vector<QPointF>& points)
{
    const Xml::Node channel = CXMLUtilities::AddElement(graph, name);
    for (const QPointF point : points)
        CXMLUtilities::AddElement(channel, u"data", {{u"x", Print(point.x())}, {u"y", Print(point.y())}});
}

double ReadNumber(const Xml::Node& element, std::u16string_view name, double usual)
{
    const Xml::Node attribute = element.FindAttribute(name);
    return attribute ? CConversions::to_double(attribute.Value()) : usual;
}

CGraphView::Range ReadAxis(const Xml::Node& graph, const Axis& axis)
{
    const CGraphView::Range range{ReadNumber(graph, axis.minimum, axis.usual.minimum),
                                  ReadNumber(graph, axis.span, axis.usual.span)};
    if (!(range.span > 0))
        throw std::runtime_error("An axis has no length");
    return range;
}

std::vector<QPointF> ReadChannel(const Xml::Node& graph, std::u16string_view name)
{
    const Xml::Node channel = graph.SelectSingleNode(name);
    if (!channel)
        throw std::runtime_error("A channel is missing");
    std::vector<QPointF> points;
    for (const Xml::Node& point : channel.SelectNodes(u"./data"))
        points.emplace_back(ReadNumber(point, u"x", 0), ReadNumber(point, u"y", 0));
    return points;
}

} // namespace

CGraphView::CGraphView(QWidget* parent) : Plot(parent)
{
    const auto add = [this](const QString& name, const QString& axis, QRgb colour, Style style) {
        AddChannel({.title = name,
                    .colour = colour,
                    .style = style,
                    .valueAxis = {axis, -10, 120, colour},
                    .hasApproach = true});
    };
    add(u"TP_feedback"_qs, u"TP(%)"_qs, 0xffff0000, Style::Dashed);
    add(u"AP_feedback"_qs, u"AP(%)"_qs, 0xff0000ff, Style::Solid);
    SetXAxis({u"Sec"_qs, 0, 15});
}

void CGraphView::SetTimes(double first, double last, double increment)
{
    SetXAxis({u"Sec"_qs, first, last - first});
    m_increment = increment;
}

void CGraphView::SetTravel(Range target, Range actual)
{
    SetValueRange(targetChannel, target.minimum, target.span);
    SetValueRange(actualChannel, actual.minimum, actual.span);
}

void CGraphView::AddSample(double target, double actual)
{
    const double time = m_increment * static_cast<double>(GetChannel(actualChannel).points.size());
    Append(targetChannel, {time, target});
    Append(actualChannel, {time, actual});
    m_hasNewSamples = true;
}

void CGraphView::Begin(const std::filesystem::path& folder)
{
    m_folder = folder;
    m_results.clear();
    m_increment = 0.1;
    m_hasNewSamples = false;
    Clear();
}

void CGraphView::Save(const std::filesystem::path& file)
{
    const Xml::Document document = Xml::Document::Create();
    Xml::Node graph = CXMLUtilities::AddElement(document, u"GraphData");
    WriteAxis(graph, xAxis, GetXAxis());
    WriteAxis(graph, targetAxis, GetChannel(targetChannel).valueAxis);
    WriteAxis(graph, actualAxis, GetChannel(actualChannel).valueAxis);
    WriteChannel(graph, u"TpChannel", GetChannel(targetChannel).points);
    WriteChannel(graph, u"ApChannel", GetChannel(actualChannel).points);
    for (const auto& [id, value] : m_results)
        CXMLUtilities::AddElement(graph, u"Result", {{u"id", id}, {u"value", value}});
    std::filesystem::create_directories(file.parent_path());
    WriteFileAtomically(file, ToUtf8(graph.ToXml()));
    m_hasNewSamples = false;
}

CGraphView::LoadResult CGraphView::Load(const std::filesystem::path& file)
{
    Begin(file.parent_path());
    if (!std::filesystem::exists(file))
        return LoadResult::NoFile;
    try {
        if (std::filesystem::file_size(file) > largestFile)
            return LoadResult::Damaged;
        // Everything is read before anything is shown.
        const Xml::Document document = Xml::ParseFile(file).document;
        const Xml::Node graph = document ? document.SelectSingleNode(u"/GraphData") : Xml::Node();
        if (!graph)
            return LoadResult::Damaged;
        const Range times = ReadAxis(graph, xAxis);
        const Range target = ReadAxis(graph, targetAxis);
        const Range actual = ReadAxis(graph, actualAxis);
        const std::vector<QPointF> targets = ReadChannel(graph, u"TpChannel");
        const std::vector<QPointF> actuals = ReadChannel(graph, u"ApChannel");

        SetXAxis({u"Sec"_qs, times.minimum, times.span});
        SetTravel(target, actual);
        for (const QPointF point : targets)
            Append(targetChannel, point);
        for (const QPointF point : actuals)
            Append(actualChannel, point);
        for (const Xml::Node& result : graph.SelectNodes(u"Result"))
            m_results.emplace(result.GetAttribute(u"id"), result.GetAttribute(u"value"));
        return LoadResult::Loaded;
    } catch (const std::exception&) {
        return LoadResult::Damaged;
    }
}

} // namespace Compare
