#pragma once

#include "device_model/DataSet.h"
#include "interfaces/ParameterTypeClass.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class CParameterDescriptionBuilder;

/// Describes layouts and values for the user interfaces, and takes the user's entries. Several threads may call it at
/// once. Documents are XML texts.
class IUIService
{
public:
    virtual ~IUIService() = default;

    // Layouts; see `ILayoutBuilder`.
    virtual std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) = 0;
    virtual std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                    std::int32_t viewId) = 0;
    virtual std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) = 0;

    /// Returns the values for a list of controls.
    virtual std::u16string GetViewData(DataSetId dataSet, std::u16string_view controls) = 0;
    /// Returns the values for all controls of a page.
    virtual std::u16string GetViewData(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                       std::int32_t viewId) = 0;
    virtual std::u16string GetParameterDescription(DataSetId dataSet, std::int32_t parameterId) = 0;
    virtual ParameterTypeClass GetParameterTypeClass(DataSetId dataSet, std::int32_t parameterId) = 0;

    /// Returns why the value was refused, as a text for the user, or an empty text when it was accepted.
    virtual std::u16string SetEngineeringValue(DataSetId dataSet, std::int32_t parameterId,
                                               std::u16string_view text) = 0;

    // These run the device methods around edits.
    virtual void ExecutePreEditActions(DataSetId dataSet, std::u16string_view layout, std::int32_t viewId) = 0;
    virtual void ExecutePreEditActions(DataSetId dataSet, std::u16string_view controls) = 0;
    virtual bool ExecutePostEditAction(DataSetId dataSet, std::int32_t parameterId) = 0;

    /// Sets a builder for parameters that the usual one can't describe. Call it before the first request.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<CParameterDescriptionBuilder> builder) = 0;
    /// Sets the path of the picture for pages without controls. Call it before the first request.
    virtual void SetDevicePicture(std::u16string_view path) = 0;
    /// Sets for how many seconds a value of the device counts as current.
    virtual void SetMaxValueAge(std::int32_t seconds) = 0;
};
