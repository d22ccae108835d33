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

/// The menus of the user interfaces. They are added at the start and only read afterwards, by any thread.
class IMenuBuilder
{
public:
    virtual ~IMenuBuilder() = default;

    /// Also registers the menus' names in the name lookup. The table must outlive the builder.
    virtual void AddMenuTree(const MenuTree& tree) = 0;

    // What the trees contain by its id; null when there is none. Of several with one id, the last counts.

    /// Not for automatic ids.
    virtual const MenuNode* FindMenu(std::int32_t id) const = 0;
    virtual const MenuItemInfo* FindItem(std::int32_t id) const = 0;
    /// A parameter with a value. Throws a standard exception for an unknown data set.
    virtual CPrimitiveParameter* FindPrimitiveParameter(DataSetId dataSet, std::int32_t id) const = 0;

    /// The first menu of the name in the control's tree that one of the roles may see; null when there is none.
    virtual const MenuNode* FindMenuByName(UserRoles roles, std::u16string_view progId,
                                           std::u16string_view name) const = 0;
    /// Adds the menu's page below the element, or its controls to the page of the same id that is there.
    virtual void BuildContainerViewXml(const MenuNode& menu, const IVirtualMemory& dataSet,
                                       const Xml::Node& parent) const = 0;
};
