#pragma once

#include <cstdint>

class QWidget;

/// What a control knows of the view that it is on.
class IApplicationView
{
public:
    virtual ~IApplicationView() = default;

    virtual std::int32_t GetViewId() const = 0;
    /// Returns the parent of all controls.
    virtual QWidget* GetPage() const = 0;
    /// Call it when the state of a control has changed, or whether it blocks the page.
    virtual void UpdateViewState() = 0;
};
