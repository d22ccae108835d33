#pragma once

#include <QPoint>
#include <QRect>
#include <QSize>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

/// What a layout places.
class ILayoutItem
{
public:
    virtual ~ILayoutItem() = default;

    virtual QSize GetSize() const = 0;
    virtual QPoint GetPosition() const = 0;
    virtual void MoveTo(QPoint position) = 0;
    /// The width of everything that was laid out. A caption's line is as long.
    virtual void SetLayoutWidth(int) {}

    /// Neighbours with the same number, other than 0, share a row.
    std::int32_t groupType = 0;
    /// Begins below everything that stands above it, in both columns.
    bool isNewRow = true;
    std::int32_t column = 0;
};

class ILayoutManager;

/// The view, as its layout sees it.
class IApplicationViewLayout
{
public:
    virtual ~IApplicationViewLayout() = default;
    /// How much can be scrolled to.
    virtual void SetScrollSize(QSize size) = 0;
    /// A line between the columns, instead of the one before it.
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

/// One below the other; neighbours of a group side by side.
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

/// Two columns. Column 0 is the first; all others are the second, unless they may span both.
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

/// Two columns, in which an item of any column but 0 and 1 takes a whole row.
class CMixedColumnLayout : public CDoubleColumnLayout
{
public:
    explicit CMixedColumnLayout(IApplicationViewLayout& view) : CDoubleColumnLayout(view, false, true) {}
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

/// By the name that layout descriptions use. Null for any other: the view then arranges nothing.
std::unique_ptr<ILayoutManager> CreateLayoutManager(std::u16string_view name, IApplicationViewLayout& view,
                                                    bool hasDivider);
