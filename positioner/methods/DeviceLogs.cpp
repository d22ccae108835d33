#include "interfaces/ControlNotifier.h"
#include "interfaces/ui/CustomViewNames.h"
#include "platform/text/Format.h"
#include "positioner/methods/DeviceReads.h"
#include "positioner/methods/LogTexts.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/PstResults.h"
#include "runtime/XmlBuilder.h"

#include <algorithm>
#include <span>
#include <vector>

using namespace ParameterIds;

namespace {

/// Each row is a text with its cells separated by commas.
using Rows = std::vector<std::u16string>;

/// Holds the lists of a view. Each list has the id of its control.
class CGridView
{
public:
    explicit CGridView(std::int32_t viewId)
    {
        m_builder.AddElement(Ui::Element::GridView);
        m_builder.SetAttribute(Ui::Attribute::ViewId, viewId);
    }

    void AddList(std::int32_t controlId, std::span<const std::u16string> rows)
    {
        m_builder.AddElement(Ui::Element::GridControl);
        m_builder.SetAttribute(Ui::Attribute::ControlId, controlId);
        m_builder.AddElement(Ui::Element::GridRows);
        for (const std::u16string& row : rows) {
            m_builder.AddElement(Ui::Element::Row);
            m_builder.SetAttribute(Ui::Attribute::Value, row);
            m_builder.CloseElement();
        }
        m_builder.CloseElement();
        m_builder.CloseElement();
    }

    void Send(IControlNotifier& controls) const
    {
        controls.NotifyAllControls(UpdateCode::DeviceRecords, m_builder.GetXml());
    }

private:
    CXmlBuilder m_builder;
};

std::uint16_t GetCode(const CHARTBuiltInLibrary& library, std::int32_t id)
{
    return static_cast<std::uint16_t>(library.GetDeviceValue(id));
}

std::uint32_t GetSeconds(const CHARTBuiltInLibrary& library, std::int32_t id)
{
    return static_cast<std::uint32_t>(library.GetDeviceValue(id));
}

/// Returns how many entries to read. This is never more than a log can hold, whatever the device reports.
std::size_t GetCount(const CHARTBuiltInLibrary& library, std::int32_t id, std::size_t most)
{
    return std::min(static_cast<std::size_t>(library.GetDeviceValue(id)), most);
}

Text GetResultText(std::uint16_t code)
{
    constexpr TextKey outcomes[] = {
        TextKey{u"fPstEventLog_2"}, TextKey{u"fPstEventLog_3"}, TextKey{u"fPstEventLog_4"}, TextKey{u"fPstEventLog_5"},
        TextKey{u"fPstEventLog_6"}, TextKey{u"fPstEventLog_7"}, TextKey{u"fPstEventLog_8"},
    };
    constexpr TextKey stops[] = {TextKey{u"fPstEventLog_9"}, TextKey{u"fPstEventLog_10"}, TextKey{u"fPstEventLog_11"}};
    if (const unsigned stop = code >> 8 & 3; stop != 0)
        return GetLanguageText(stops[stop - 1]);
    const unsigned outcome = code & 0xF;
    return outcome < std::size(outcomes) ? GetLanguageText(outcomes[outcome]) : Text(u"Undefined");
}

std::u16string DescribeStrokeTest(const CHARTBuiltInLibrary& library)
{
    return Format(u"%d,%s,%.1f,%.1f,%s", GetCode(library, lvPstLogDataIdx),
                  FormatSeconds(GetSeconds(library, lvcPstTimeTicks)), library.GetDeviceValue(lvcPstResponseTime) * 0.1,
                  library.GetDeviceValue(lvcPstDeadTime) * 0.1, GetResultText(GetCode(library, lvcPstResultCode)));
}

/// Shows the baseline in a list of its own, and then the other tests.
void ReadPstEventLog(CHARTBuiltInLibrary& library, IControlNotifier& controls)
{
    constexpr std::size_t baselineCount = 1;
    constexpr std::size_t testCount = 10;
    library.GetMasks().ClearStatusMasks();
    Read(library, 144);
    const std::size_t count = baselineCount + GetCount(library, vDevDiagParm44, testCount);
    Rows rows(baselineCount + testCount, u"0,0s,0.0,0.0,blank");
    for (std::size_t i = 0; i < count; ++i) {
        ReadSelected(library, 145, lvPstLogDataIdx, static_cast<int>(i));
        rows[i] = DescribeStrokeTest(library);
    }

    CGridView view(Ui::Page::StrokeTestLog);
    view.AddList(Ui::LogList::BaselineStrokeTests, std::span(rows).first(baselineCount));
    view.AddList(Ui::LogList::StrokeTests, std::span(rows).subspan(baselineCount));
    view.Send(controls);
}

std::u16string DescribeLogEntry(const CHARTBuiltInLibrary& library)
{
    const std::uint16_t information = GetCode(library, lvLogInfoData);
    const std::uint16_t event = GetCode(library, lvLogEvtData);
    switch (information & 0x3800) {
    case 0x0800:
        return GetAlarmLogText(information, event);
    case 0x1000:
        return GetEventLogText(information, event);
    default:
        return {};
    }
}

void ReadLogDataRecords(CHARTBuiltInLibrary& library, IControlNotifier& controls)
{
    constexpr std::size_t capacity = 20;
    library.GetMasks().ClearStatusMasks();
    Read(library, 167);
    const std::size_t count = GetCount(library, vErrLogCnt, capacity);
    Rows rows(capacity, Format(u"0s,%s", GetLanguageText(TextKey{u"fReadLogDataRecord_2"})));
    for (std::size_t i = 0; i < count; ++i) {
        ReadSelected(library, 168, lvLogDataIdx, static_cast<int>(i));
        rows[i] = FormatSeconds(GetSeconds(library, lvCapturedTime)) + u"," + DescribeLogEntry(library);
    }

    CGridView view(Ui::Page::ErrorLog);
    view.AddList(Ui::LogList::Errors, rows);
    view.Send(controls);
}

constexpr MethodDefinition rows[] = {
    Method(u"fPstEventLog", nullptr, {.readGridData = ReadPstEventLog}),
    Method(u"fReadLogDataRecord", nullptr, {.readGridData = ReadLogDataRecords}),
};

} // namespace

constinit const MethodTable deviceLogMethods = rows;
