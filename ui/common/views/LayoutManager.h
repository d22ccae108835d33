#pragma once

#include "ui/common/controls/LayoutItem.h"

#include <QRect>
#include <QSize>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class ILayoutManager;

/// What a layout needs from its view.
class IApplicationViewLayout
{
public:
    virtual ~IApplicationViewLayout() = default;
    /// Sets the size of the area that can be scrolled.
    virtual void SetScrollSize(QSize size) = 0;
    /// Draws the line between the columns in place of the old one.
    virtual void SetDivider(QRect place) = 0;
};

/// Places the controls of a view. It owns neither the items nor the view.
class ILayoutManager
{
public:
    virtual ~ILayoutManager() = default;
    virtual void AddItem(ILayoutItem& item) = 0;
    virtual void Arrange() = 0;
};

/// Places items one below the other, and neighbours of a group side by side.
class CSingleColumnLayout : public ILayoutManager
{
public:
    explicit CSingleColumnLayout(IApplicationViewLayout& view) : m_view(view) {}
    void AddItem(ILayoutItem& item) override { m_items.push_back(&item); }
    void Arrange() override;

private:
    IApplicationViewLayout& m_view;
    std::vector<ILayoutItem*> m_items;
};

/// Places items in two columns: those of column 0 in the first, and all others in the second.
class CDoubleColumnLayout : public ILayoutManager
{
public:
    CDoubleColumnLayout(IApplicationViewLayout& view, bool hasDivider) : CDoubleColumnLayout(view, hasDivider, false) {}
    void AddItem(ILayoutItem& item) override { m_items.push_back(&item); }
    void Arrange() override;

protected:
    CDoubleColumnLayout(IApplicationViewLayout& view, bool hasDivider, bool hasFullRows)
        : m_view(view), m_hasDivider(hasDivider), m_hasFullRows(hasFullRows)
    {
    }

private:
    IApplicationViewLayout& m_view;
    const bool m_hasDivider;
    const bool m_hasFullRows;
    std::vector<ILayoutItem*> m_items;
};

/// Places items in two columns. An item of any column but 0 and 1 takes a whole row. The divider ends above such
/// rows.
class CMixedColumnLayout : public CDoubleColumnLayout
{
public:
    explicit CMixedColumnLayout(IApplicationViewLayout& view, bool hasDivider = false)
        : CDoubleColumnLayout(view, hasDivider, true)
    {
    }
};

/// Leaves every item where it is.
class CDummyLayout : public ILayoutManager
{
public:
    explicit CDummyLayout(IApplicationViewLayout& view) : m_view(view) {}
    void AddItem(ILayoutItem& item) override { m_items.push_back(&item); }
    void Arrange() override;

private:
    IApplicationViewLayout& m_view;
    std::vector<ILayoutItem*> m_items;
};

/// Creates the layout with the given name from a layout description. Returns null for an unknown name.
std::unique_ptr<ILayoutManager> CreateLayoutManager(std::u16string_view name, IApplicationViewLayout& view,
                                                    bool hasDivider);
