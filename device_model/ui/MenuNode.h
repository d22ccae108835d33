#pragma once

#include "device_model/ui/MenuRows.h"

#include <string>
#include <vector>

/// Holds a menu with everything in it. It doesn't change once its tree is complete.
struct MenuNode
{
    MenuHeader header;
    std::vector<MenuItemInfo> items{};
    /// These are submenus, or the tabs of a tab container.
    std::vector<MenuNode> menus{};

    std::u16string GetLabelKey() const;
    bool HasTwoColumns() const;
    std::span<const MenuNode> GetSubmenus() const;
};

/// Returns the menus at the top of the tree.
std::vector<MenuNode> BuildMenuNodes(const MenuTree& tree);
