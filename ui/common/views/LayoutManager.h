#pragma once

#include <QPoint>
#include <QSize>
#include <cstdint>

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
};

/// Places the controls of a view. It owns neither the items nor the view.
class ILayoutManager
{
public:
    virtual ~ILayoutManager() = default;
    virtual void AddItem(ILayoutItem& item) = 0;
    virtual void Arrange() = 0;
};
