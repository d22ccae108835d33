#include "device_model/ui/MenuNode.h"

#include "device_model/ParameterDefinition.h"

#include <algorithm>
#include <utility>

namespace {

/// Builds the tree of menus from its rows.
class MenuTreeReader
{
public:
    void operator()(const MenuHeader& header) { m_open.push_back({header}); }

    void operator()(const MenuEnd&)
    {
        MenuNode menu = std::move(m_open.back());
        m_open.pop_back();
        if (m_open.empty())
            return menus.push_back(std::move(menu));
        MenuNode& parent = m_open.back();
        const bool isTab = parent.header.attributes.isTabContainer && !menu.header.attributes.isSubmenu;
        (isTab ? parent.tabs : parent.menus).push_back(std::move(menu));
    }

    void operator()(MenuItemInfo item)
    {
        std::uint32_t bits = item.bitMask;
        do {
            item.bitMask = bits & -bits;
            m_open.back().items.push_back(item);
            bits &= bits - 1;
        } while (bits != 0);
    }

    void operator()(const MenuParameterRun& run)
    {
        const std::int32_t step = run.first <= run.last ? 1 : -1;
        for (std::int32_t id = run.first; id != run.last + step; id += step)
            (*this)(MenuRows::Parameter(id, run.options));
    }

    std::vector<MenuNode> menus;

private:
    std::vector<MenuNode> m_open;
};

} // namespace

std::u16string MenuNode::GetLabelKey() const
{
    return ExpandKey(header.attributes.label, header.name);
}

bool MenuNode::HasTwoColumns() const
{
    return std::ranges::any_of(items, [](const MenuItemInfo& item) {
        return item.kind == MenuItemKind::ColumnBreak || item.kind == MenuItemKind::RowBreak;
    });
}

std::vector<MenuNode> BuildMenuNodes(const MenuTree& tree)
{
    MenuTreeReader reader;
    for (const MenuRow& row : tree.rows)
        std::visit(reader, row);
    return std::move(reader.menus);
}
