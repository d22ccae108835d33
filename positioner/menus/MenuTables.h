#pragma once

#include "device_model/ui/MenuRows.h"
#include "positioner/methods/MethodNames.h"

// Trends, histograms, event logs and reports find their pages by the ids of the menus, so never change these. If an id
// occurs twice, both entries open the page of the first one.
extern const MenuTree onlineMenus;
extern const MenuTree offlineMenus;

namespace MenuRows {

consteval MenuItemInfo Method(std::u16string_view name)
{
    return MethodButton(FindMethodName(name).name);
}

/// Shows the value of the device variable that the user has assigned to this dynamic variable.
constexpr MenuItemInfo DeviceVariable(std::int32_t collectionId)
{
    constexpr std::int32_t assignedVariable = 36;
    constexpr std::int32_t value = 0;
    return ReadOnlyPath(collectionId, {assignedVariable, value});
}

} // namespace MenuRows
