#pragma once

#include "device_model/DataSet.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <string>
#include <string_view>

/// Describes what the user interfaces show, in `UILayoutDescription` documents. The ProgID says which user interface is
/// meant. Several threads may call it at once. It throws when the data set is unknown.
class ILayoutBuilder
{
public:
    virtual ~ILayoutBuilder() = default;

    /// Returns the navigation with the state of each page's values.
    virtual std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) = 0;
    /// Returns one page with its controls.
    virtual std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                    std::int32_t viewId) = 0;
    /// Returns only the states, for the roles of the user who asked for the navigation last.
    virtual std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) = 0;

    /// Sets the path of the picture for pages without controls. Call it before the first request.
    virtual void SetDevicePicture(std::u16string_view path) = 0;
};
