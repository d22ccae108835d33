#pragma once

#include "device_model/ui/MenuRows.h"

#include <string>
#include <vector>

/// A menu with what is in it. Nothing changes once its tree is complete.
struct MenuNode
{
    MenuHeader header;
    /// Those of a tab container are in its tabs.
    std::vector<MenuItemInfo> items{};
    std::vector<MenuNode> menus{};

    std::u16string GetLabelKey() const;
    bool HasTwoColumns() const;
};

/// The menus of the tree at its top.
std::vector<MenuNode> BuildMenuNodes(const MenuTree& tree);
