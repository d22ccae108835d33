#pragma once

#include "device_model/ui/MenuRows.h"

#include <string>
#include <vector>

/// A menu with what is in it. Nothing changes once its tree is complete.
struct MenuNode
{
    MenuHeader header;
    std::vector<MenuItemInfo> items{};
    /// Submenus, or the tabs of a tab container.
    std::vector<MenuNode> menus{};

    std::u16string GetLabelKey() const;
    bool HasTwoColumns() const;
    std::span<const MenuNode> GetSubmenus() const;
};

/// The menus at the top of the tree.
std::vector<MenuNode> BuildMenuNodes(const MenuTree& tree);
