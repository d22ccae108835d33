#pragma once

#include "ui/online/views/CustomView.h"
#include "ui/online/views/ZorvikCustomControl.h"

#include <span>
#include <vector>

class QTreeWidget;

namespace Online {

/// A table of log entries under a caption. A method of the device reads its rows.
class CFdtListViewControl : public CZorvikCustomControl
{
public:
    struct Column
    {
        std::u16string_view title;
        int width;
    };

    CFdtListViewControl(std::int32_t controlId, std::u16string_view label, std::span<const Column> columns,
                        Qt::Alignment alignment, QSize size, CApplicationViewBase& view, IUIController* controller);

    void ClearData() override;
    /// Each row is a text with its cells separated by commas.
    void FillRows(const std::vector<Xml::Node>& rows);

    int GetRowCount() const;
    /// Returns an empty text when the row has fewer cells.
    std::u16string GetCell(int row, int cell) const;

private:
    QTreeWidget* m_list;
};

/// Shows the event log, or the log of partial stroke tests with the baseline above it.
class CEventLogView : public CCustomViewBase
{
public:
    CEventLogView(std::int32_t viewId, CUIController& controller, const CoreAccess& core);

protected:
    void ShowData(const Xml::Node& element) override;
    void BuildControls(const Xml::Node&) override {}
    void CreateContent() override;
    void FillReportData(Xml::Node& report) override;

private:
    std::vector<CFdtListViewControl*> m_lists;
};

} // namespace Online
