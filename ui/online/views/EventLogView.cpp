/*
 * Shows log entries in one or two tables and writes the same entries into a report. CreateContent
 * builds the tables and keeps pointers to them in m_lists, ShowData fills them from XML by control
 * id, and FillReportData reads the cells back out of the widgets. A report therefore holds the
 * rows the tables currently have. CreateContent has to run first, because FillReportData picks the
 * tables by their position in m_lists.
 */
#include "ui/online/views/EventLogView.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/ReportNames.h"
#include "platform/threads/Clock.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/shell/UIController.h"

#include <QDateTime>
#include <QHeaderView>
#include <QTreeWidget>
#include <array>

namespace Online {

namespace {

using Column = CFdtListViewControl::Column;

constexpr int rowHeight = 18;
constexpr Column eventColumns[] = {{u"Operation Time", 100}, {u"Log Message", 400}};
// The order of these columns must match testCells and testTitles, because AddRows uses one index
// for both the table column and the element name.
constexpr Column testColumns[] = {{u"Idx", 30},
                                  {u"Operation Time", 100},
                                  {u"Response Time(sec)", 120},
                                  {u"Dead Time(sec)", 95},
                                  {u"Result Message", 240}};

/// In a report, each cell of a test has an element of its own.
constexpr std::array<std::u16string_view, 5> testCells{u"idx", u"time", u"reponse", u"dead", u"result"};
constexpr std::array<std::u16string_view, 5> testTitles{u"Idx", u"Time(sec)", u"Response Time(sec)", u"Dead Time(sec)",
                                                        u"Result Message"};
// Parallel to eventColumns: the cell of the column titled Operation Time goes into the element
// "ticks".
constexpr std::array<std::u16string_view, 2> eventCells{u"ticks", u"message"};
constexpr std::array<std::u16string_view, 2> eventTitles{u"Ticks", u"Log Message"};

Xml::Node AddText(const Xml::Node& parent, std::u16string_view name, std::u16string_view text)
{
    Xml::Node element = CXMLUtilities::AddElement(parent, name);
    element.SetInnerText(text);
    return element;
}

// Count is deduced from both arrays, so names and titles of different lengths don't compile.
template <std::size_t Count>
void AddHead(const Xml::Node& log, const std::array<std::u16string_view, Count>& cells,
             const std::array<std::u16string_view, Count>& titles)
{
    const Xml::Node head = CXMLUtilities::AddElement(log, u"head");
    for (std::size_t column = 0; column < Count; ++column)
        AddText(head, cells[column], titles[column]);
}

// Writes one element per table row, with Count children. A row with fewer cells still gets all its
// children, the last ones with empty text.
template <std::size_t Count>
void AddRows(const Xml::Node& log, std::u16string_view name, const std::array<std::u16string_view, Count>& cells,
             const CFdtListViewControl& list)
{
    for (int row = 0; row < list.GetRowCount(); ++row) {
        const Xml::Node element = CXMLUtilities::AddElement(log, name);
        for (std::size_t column = 0; column < Count; ++column)
            AddText(element, cells[column], list.GetCell(row, static_cast<int>(column)));
    }
}

} // namespace

CFdtListViewControl::CFdtListViewControl(std::int32_t controlId, std::u16string_view label,
                                         std::span<const Column> columns, Qt::Alignment alignment, QSize size,
                                         CApplicationViewBase& view, IUIController* controller)
    : CZorvikCustomControl(controlId, label, view, controller), m_list(new QTreeWidget(this))
{
    SetContent(*m_list, size);
    m_list->setRootIsDecorated(false);
    m_list->setUniformRowHeights(true);
    m_list->setColumnCount(static_cast<int>(columns.size()));
    for (int index = 0; index < m_list->columnCount(); ++index) {
        const Column& shown = columns[static_cast<std::size_t>(index)];
        m_list->headerItem()->setText(index, ToQt(shown.title));
        m_list->headerItem()->setTextAlignment(index, alignment);
        // The configured width is a minimum. If the title "Response Time(sec)" measured 130
        // pixels, its column would become 146 wide instead of 120.
        m_list->setColumnWidth(index, std::max(shown.width, TextWidth(shown.title) + 16));
    }
}

void CFdtListViewControl::ClearData()
{
    m_list->clear();
}

void CFdtListViewControl::FillRows(const std::vector<Xml::Node>& rows)
{
    // New rows replace the old ones. Clearing removes the items but keeps the header, whose
    // alignment is read next.
    ClearData();
    const Qt::Alignment alignment(m_list->headerItem()->textAlignment(0));
    for (const Xml::Node& row : rows) {
        // The tree owns the item, so nothing deletes it here. Empty parts are kept: "7,,2.5" gives
        // three cells with an empty second one, and later values stay in their columns.
        auto* const item = new QTreeWidgetItem(m_list, ToQt(row.GetAttribute(Ui::Attribute::Value)).split(u','));
        for (int index = 0; index < m_list->columnCount(); ++index)
            item->setTextAlignment(index, alignment | Qt::AlignVCenter);
        // Sets the height alone; the column widths come from the constructor.
        item->setSizeHint(0, {0, rowHeight});
    }
}

int CFdtListViewControl::GetRowCount() const
{
    return m_list->topLevelItemCount();
}

// The row must be from 0 to GetRowCount() - 1, since topLevelItem returns null for others and the
// result is used unchecked.
std::u16string CFdtListViewControl::GetCell(int row, int cell) const
{
    return FromQt(m_list->topLevelItem(row)->text(cell));
}

CEventLogView::CEventLogView(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
    : CCustomViewBase(viewId, controller, core)
{
}

void CEventLogView::CreateContent()
{
    const auto add = [this](std::int32_t id, std::u16string_view label, std::span<const Column> columns,
                            Qt::Alignment alignment, QSize size) {
        auto list = std::make_unique<CFdtListViewControl>(id, label, columns, alignment, size, *this, GetController());
        // The pointer is taken before the move, which leaves the unique_ptr empty. The registered
        // control is what m_lists refers to later.
        m_lists.push_back(list.get());
        RegisterControl(std::move(list));
    };
    if (GetViewId() != Ui::Page::StrokeTestLog)
        return add(Ui::LogList::Errors, u"Event Log", eventColumns, Qt::AlignLeft, {520, 450});
    // The baseline has to be added first: FillReportData takes m_lists[0] as the baseline and
    // m_lists[1] as the event log.
    add(Ui::LogList::BaselineStrokeTests, u"Baseline Event Log", testColumns, Qt::AlignHCenter, {610, 80});
    add(Ui::LogList::StrokeTests, u"Event Log", testColumns, Qt::AlignHCenter, {610, 240});
}

// The rows are the children of the first child of each control element. An id without a table is
// skipped, and a table that isn't mentioned keeps its rows.
void CEventLogView::ShowData(const Xml::Node& element)
{
    for (const Xml::Node& control : element.Children()) {
        const auto id = static_cast<std::int32_t>(TextToULong(control.GetAttribute(Ui::Attribute::ControlId)));
        for (CFdtListViewControl* list : m_lists) {
            if (list->GetControlId() == id)
                list->FillRows(control.FirstChild().Children());
        }
    }
}

void CEventLogView::FillReportData(Xml::Node& report)
{
    // The log is built as a document of its own, and its XML text is then stored in a single
    // attribute of the report.
    const Xml::Document document = Xml::Document::Create();
    const Xml::Node log = CXMLUtilities::AddElement(document, u"log");
    if (GetViewId() == Ui::Page::StrokeTestLog) {
        AddHead(log, testCells, testTitles);
        AddRows(log, u"baseLog", testCells, *m_lists[0]);
        AddText(log, u"baseLogTitle", u"Base Event Log");
        AddRows(log, u"eventLog", testCells, *m_lists[1]);
        AddText(log, u"eventLogTitle", u"Event Log");
    } else {
        AddHead(log, eventCells, eventTitles);
        AddText(log, u"eventLogTitle", u"Error Event Log");
        AddRows(log, u"eventLog", eventCells, *m_lists[0]);
    }
    // The time is cut to whole seconds and printed as local time.
    const auto now = std::chrono::system_clock::to_time_t(GetClock().CurrentTime());
    AddText(log, u"date", FromQt(QDateTime::fromSecsSinceEpoch(now).toString(QStringLiteral("yyyy-MM-dd HH:mm:ss"))));
    report.SetAttribute(Ui::Attribute::GridReportData, log.ToXml());
}

} // namespace Online
