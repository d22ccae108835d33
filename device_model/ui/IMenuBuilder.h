#pragma once

#include "device_model/DataSet.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <string_view>

namespace Xml {
class Node;
}

class CPrimitiveParameter;
class IVirtualMemory;
struct MenuItemInfo;
struct MenuNode;
struct MenuTree;

/// Holds the menus of the user interfaces. They are added at the start and only read afterwards, by any thread.
class IMenuBuilder
{
public:
    virtual ~IMenuBuilder() = default;

    /// Adds the menus and enters their names in the name lookup. The table must outlive the builder.
    virtual void AddMenuTree(const MenuTree& tree) = 0;

    // These find something by its id, and return null when there is none. If an id occurs several times, the last one
    // counts.

    /// Doesn't find menus with automatic ids.
    virtual const MenuNode* FindMenu(std::int32_t id) const = 0;
    virtual const MenuItemInfo* FindItem(std::int32_t id) const = 0;
    /// Finds only parameters with a value. Throws a standard exception when the data set is unknown.
    virtual CPrimitiveParameter* FindPrimitiveParameter(DataSetId dataSet, std::int32_t id) const = 0;

    /// Returns the first menu with this name that one of the roles may see in this user interface. Returns null when
    /// there is none.
    virtual const MenuNode* FindMenuByName(UserRoles roles, std::u16string_view progId,
                                           std::u16string_view name) const = 0;
    /// Adds the menu's page below the element. If there is already a page with its id, adds the controls to that one.
    virtual void BuildContainerViewXml(const MenuNode& menu, const IVirtualMemory& dataSet,
                                       const Xml::Node& parent) const = 0;
};
