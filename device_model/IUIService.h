#pragma once

#include "device_model/DataSet.h"

#include <cstdint>
#include <string>
#include <string_view>

/// Who uses an interface: a bit for each role that the frame gives the user.
enum class UserRoles : std::uint32_t
{
    None = 0,
    Observer = 0x01,
    Operator = 0x02,
    Maintenance = 0x04,
    PlanningEngineer = 0x08,
    OemService = 0x10,
    Administrator = 0x20,
    All = 0x3F,
};

constexpr UserRoles operator|(UserRoles left, UserRoles right)
{
    return static_cast<UserRoles>(static_cast<std::uint32_t>(left) | static_cast<std::uint32_t>(right));
}
constexpr bool HaveCommonRole(UserRoles left, UserRoles right)
{
    return (static_cast<std::uint32_t>(left) & static_cast<std::uint32_t>(right)) != 0;
}

/// Describes layouts and values for the user interfaces and takes the user's entries. Requests may come from several
/// threads at once; documents are XML texts.
class IUIService
{
public:
    virtual ~IUIService() = default;

    virtual std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) = 0;
    virtual std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                    std::int32_t viewId) = 0;

    /// The values of a list of controls.
    virtual std::u16string GetViewData(DataSetId dataSet, std::u16string_view controls) = 0;
    /// The values of a whole view.
    virtual std::u16string GetViewData(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                       std::int32_t viewId) = 0;
    virtual std::u16string GetParameterDescription(DataSetId dataSet, std::int32_t parameterId) = 0;
    /// Which descriptor a control needs for the parameter.
    virtual std::int32_t GetParameterTypeClass(DataSetId dataSet, std::int32_t parameterId) = 0;

    /// Answers why the value was refused, for the user; empty when it was taken.
    virtual std::u16string SetEngineeringValue(DataSetId dataSet, std::int32_t parameterId,
                                               std::u16string_view text) = 0;

    // Device methods around edits

    virtual void ExecutePreEditActions(DataSetId dataSet, std::u16string_view layout, std::int32_t viewId) = 0;
    virtual void ExecutePreEditActions(DataSetId dataSet, std::u16string_view controls) = 0;
    virtual bool ExecutePostEditAction(DataSetId dataSet, std::int32_t parameterId) = 0;

    /// A text key whose text names the picture on pages without controls.
    virtual void SetDevicePicture(std::u16string_view path) = 0;
    /// How many seconds a value of the device counts as current.
    virtual void SetMaxValueAge(std::int32_t seconds) = 0;
};
