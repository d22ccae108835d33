#pragma once

#include <QPoint>
#include <QSize>
#include <cstdint>

/// An item that a layout places.
class ILayoutItem
{
public:
    virtual ~ILayoutItem() = default;

    virtual QSize GetSize() const = 0;
    virtual QPoint GetPosition() const = 0;
    virtual void MoveTo(QPoint position) = 0;
    /// Tells the item the total width of the layout. A caption draws its line over this width.
    virtual void SetLayoutWidth(int) {}

    /// Neighbours with the same number, other than 0, share a row.
    std::int32_t groupType = 0;
    /// The item starts below all earlier items in both columns.
    bool isNewRow = true;
    std::int32_t column = 0;
};
