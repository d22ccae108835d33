#pragma once

#include "device_model/DataSet.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <string>
#include <string_view>

/// Describes what the user interfaces show, as `UILayoutDescription` documents. A user interface is identified by its
/// ProgID. Requests may come from several threads at once. An unknown data set throws.
class ILayoutBuilder
{
public:
    virtual ~ILayoutBuilder() = default;

    /// The navigation, with the state of the values on each page.
    virtual std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) = 0;
    /// One page with its controls.
    virtual std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                    std::int32_t viewId) = 0;
    /// Only the states, for the user who asked for the navigation last.
    virtual std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) = 0;

    /// The path of the picture on pages without controls. Set it before the first request.
    virtual void SetDevicePicture(std::u16string_view path) = 0;
};
