#include "ui/common/views/LayoutManager.h"

#include <algorithm>
#include <optional>

namespace {

constexpr int leftMargin = 22;
constexpr int topMargin = 20;
constexpr int rowGap = 8;
constexpr int groupGap = 22;
/// The gap between the widest item of the first column and the second column. The divider is in the middle.
constexpr int columnGap = 88;
constexpr QSize smallestExtent{leftMargin, rowGap};

int WidthOfFirstColumn(const std::vector<ILayoutItem*>& items)
{
    int width = 0;
    for (const ILayoutItem* item : items) {
        if (item->column == 0)
            width = std::max(width, item->GetSize().width());
    }
    return width;
}

} // namespace

void CSingleColumnLayout::Arrange()
{
    QSize extent = smallestExtent;
    int top = topMargin - rowGap;
    int height = 0;
    int right = 0;
    std::int32_t group = 0;
    for (ILayoutItem* item : m_items) {
        const bool joinsRow = item->groupType != 0 && item->groupType == group;
        group = item->groupType;
        if (!joinsRow)
            top += height + rowGap;
        const int left = joinsRow ? right + groupGap : leftMargin;
        item->MoveTo({left, top});

        const QSize size = item->GetSize();
        right = left + size.width();
        height = joinsRow ? std::max(height, size.height()) : size.height();
        extent = extent.expandedTo({right, top + height});
    }
    for (ILayoutItem* item : m_items)
        item->SetLayoutWidth(extent.width());
    m_view.SetScrollSize(extent);
}

void CDoubleColumnLayout::Arrange()
{
    const int dividerLeft = leftMargin + WidthOfFirstColumn(m_items) + columnGap / 2;
    const int secondLeft = dividerLeft + columnGap / 2;
    QSize extent = smallestExtent;
    int firstTop = topMargin;
    int secondTop = topMargin;
    std::optional<int> topOfFullRows;
    for (ILayoutItem* item : m_items) {
        if (item->isNewRow)
            firstTop = secondTop = std::max(firstTop, secondTop);

        const bool isFullRow = m_hasFullRows && item->column != 0 && item->column != 1;
        const bool isSecond = item->column != 0 && !isFullRow;
        int& top = isSecond ? secondTop : firstTop;
        if (isFullRow && !topOfFullRows)
            topOfFullRows = top;
        item->MoveTo({isSecond ? secondLeft : leftMargin, top});
        const QSize size = item->GetSize();
        top += size.height() + rowGap;
        if (isSecond)
            extent.setWidth(std::max(extent.width(), secondLeft + size.width()));
        extent.setHeight(std::max({extent.height(), firstTop, secondTop}));
    }
    if (m_hasDivider)
        m_view.SetDivider(
            {dividerLeft, topMargin, 1, topOfFullRows.value_or(std::max(firstTop, secondTop)) - topMargin});
    m_view.SetScrollSize(extent);
}

void CDummyLayout::Arrange()
{
    QSize extent{0, 0};
    for (const ILayoutItem* item : m_items) {
        const QPoint corner = item->GetPosition() + QPoint(item->GetSize().width(), item->GetSize().height());
        extent = extent.expandedTo({corner.x(), corner.y()});
    }
    m_view.SetScrollSize(extent);
}

std::unique_ptr<ILayoutManager> CreateLayoutManager(std::u16string_view name, IApplicationViewLayout& view,
                                                    bool hasDivider)
{
    if (name == u"SingleColumnLayout")
        return std::make_unique<CSingleColumnLayout>(view);
    if (name == u"DoubleColumnLayout")
        return std::make_unique<CDoubleColumnLayout>(view, hasDivider);
    if (name == u"DummyLayout")
        return std::make_unique<CDummyLayout>(view);
    return nullptr;
}
