#pragma once

#include <cstdint>
#include <string_view>

class CPrimitiveParameter;
class IMenuItem;
enum class DataSetId : std::int32_t;
enum class UserRoles : std::uint32_t;

/// The menus of the user interfaces, as other parts of the device model see them.
class IMenuBuilder
{
public:
    virtual ~IMenuBuilder() = default;

    /// Null when there is none.
    virtual IMenuItem* FindMenu(std::int32_t id) const = 0;
    /// The first menu of the name in the control's tree that one of the roles may see; null when there is none.
    virtual IMenuItem* FindMenuByName(UserRoles roles, std::u16string_view progId, std::u16string_view name) const = 0;
    /// Null for an unknown id, and for arrays, collections and images.
    virtual CPrimitiveParameter* FindPrimitiveParameter(DataSetId dataSet, std::int32_t parameterId) const = 0;
};
