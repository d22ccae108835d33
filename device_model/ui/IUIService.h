#pragma once

#include "device_model/DataSet.h"
#include "interfaces/ParameterTypeClass.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class CParameterDescriptionBuilder;

/// Describes layouts and values for the user interfaces and takes the user's entries. Requests may come from several
/// threads at once; documents are XML texts.
class IUIService
{
public:
    virtual ~IUIService() = default;

    // What a user interface shows; see `ILayoutBuilder`.
    virtual std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) = 0;
    virtual std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                    std::int32_t viewId) = 0;
    virtual std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) = 0;

    /// The values of a list of controls.
    virtual std::u16string GetViewData(DataSetId dataSet, std::u16string_view controls) = 0;
    /// The values of a whole view.
    virtual std::u16string GetViewData(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                       std::int32_t viewId) = 0;
    virtual std::u16string GetParameterDescription(DataSetId dataSet, std::int32_t parameterId) = 0;
    virtual ParameterTypeClass GetParameterTypeClass(DataSetId dataSet, std::int32_t parameterId) = 0;

    /// Returns why the value was refused, as a text for the user, or an empty text when it was accepted.
    virtual std::u16string SetEngineeringValue(DataSetId dataSet, std::int32_t parameterId,
                                               std::u16string_view text) = 0;

    // Device methods around edits
    virtual void ExecutePreEditActions(DataSetId dataSet, std::u16string_view layout, std::int32_t viewId) = 0;
    virtual void ExecutePreEditActions(DataSetId dataSet, std::u16string_view controls) = 0;
    virtual bool ExecutePostEditAction(DataSetId dataSet, std::int32_t parameterId) = 0;

    /// For parameters that the usual builder can't describe. Set it before the first request.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<CParameterDescriptionBuilder> builder) = 0;
    /// The path of the picture on pages without controls. Set it before the first request.
    virtual void SetDevicePicture(std::u16string_view path) = 0;
    /// How many seconds a value of the device counts as current.
    virtual void SetMaxValueAge(std::int32_t seconds) = 0;
};
