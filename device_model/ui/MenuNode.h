#pragma once

#include "device_model/ui/MenuRows.h"

#include <string>
#include <vector>

/// Holds a menu with everything in it. It doesn't change once its tree is complete.
struct MenuNode
{
    MenuHeader header;
    std::vector<MenuItemInfo> items{};
    /// These are the submenus.
    std::vector<MenuNode> menus{};
    /// Only a tab container has tabs.
    std::vector<MenuNode> tabs{};

    std::u16string GetLabelKey() const;
    bool HasTwoColumns() const;
};

/// Returns the menus at the top of the tree.
std::vector<MenuNode> BuildMenuNodes(const MenuTree& tree);
