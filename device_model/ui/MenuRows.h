#pragma once

#include "device_model/IndexStep.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <variant>

// Menus as rows that read like their outline. A menu is an entry of the navigation and the page that it opens:
//
//     using namespace MenuRows;
//
//     constexpr MenuRow onlineMenus[] = {
//         Menu(1005007, u"mCommissioning"),
//             Title,
//             Parameter(vSp),
//             ReadOnly(vApValue),
//             Menu(1005011, u"mDeviceAutoCalibration"),
//                 Title,
//                 MethodButton(u"fAuto1"),
//             EndMenu,
//         EndMenu,
//     };

enum class MenuItemKind : std::uint8_t
{
    /// Shows the menu's label.
    Title,
    Caption,
    StaticText,
    Image,
    /// Shows a parameter, or only one bit of it when there is a bit mask.
    Parameter,
    /// Shows a parameter that is reached through collections and arrays.
    ParameterPath,
    FloatBar,
    MethodButton,
    CustomDialog,
    /// Adds no control. It only says that the menu has to do with the parameter.
    ParameterReference,
    /// The following controls go into the second column.
    ColumnBreak,
    /// The following controls start a new row in the first column.
    RowBreak,
};

struct MenuItemOptions
{
    /// A hidden item has no control.
    bool isVisible = true;
    bool isReadOnly = false;
    /// Lets the control offer the value of the offline data set, too.
    bool showInstanceDatasetIcon = false;
    /// Makes a text control as wide as its longest text.
    bool autoSize = false;
    bool horizontalBar = true;
    // If these are -1, the control has no width or help page of its own.
    std::int32_t controlWidth = -1;
    std::int32_t helpContextId = -1;
};

/// Describes one control of a page, or a break between controls.
struct MenuItemInfo
{
    MenuItemKind kind;
    std::int32_t id = 0;
    /// This is the name of a method for a button, and a text key for other controls.
    std::u16string_view text = u"";
    std::uint32_t bitMask = 0;
    IndexPath path{};
    MenuItemOptions options{};
};

struct MenuAttributes
{
    /// This is a text key. A "*" at the start stands for the name of the menu.
    std::u16string_view label = u"*_Label";
    /// A hidden menu isn't in the navigation, and neither are the menus in it. Its page can still be shown.
    bool isVisible = true;
    UserRoles roles = UserRoles::All;
    std::int32_t helpContextId = -1;
    /// Draws a line between the columns.
    bool verticalDivider = true;
    /// Shows the menus in this one as tabs of its page, except for submenus.
    bool isTabContainer = false;
    /// In a tab container, keeps this menu from being a tab. It has an entry and a page of its own.
    bool isSubmenu = false;
};

struct MenuHeader
{
    /// If it is 0, the menu gets the next automatic id.
    std::int32_t id;
    std::u16string_view name;
    MenuAttributes attributes{};
};

/// Stands for several parameters with consecutive ids. They can count up or down.
struct MenuParameterRun
{
    std::int32_t first;
    std::int32_t last;
    MenuItemOptions options{};
};

struct MenuEnd
{
};

using MenuRow = std::variant<MenuItemInfo, MenuParameterRun, MenuHeader, MenuEnd>;

/// Describes the menus of one user interface.
struct MenuTree
{
    std::u16string_view progId;
    /// The name lookup has the menus' names with this prefix.
    std::u16string_view namePrefix;
    std::span<const MenuRow> rows;
    bool hideNavigation = false;
};

/// Returns whether every menu has its end, and every row is inside a menu.
constexpr bool AreMenusComplete(std::span<const MenuRow> rows)
{
    int depth = 0;
    for (const MenuRow& row : rows) {
        if (std::holds_alternative<MenuHeader>(row))
            ++depth;
        else if (depth == 0)
            return false;
        else if (std::holds_alternative<MenuEnd>(row))
            --depth;
    }
    return depth == 0;
}

namespace MenuRows {

constexpr MenuHeader Menu(std::int32_t id, std::u16string_view name, MenuAttributes attributes = {})
{
    return {id, name, attributes};
}
/// Makes a menu that needs no id, because nobody refers to it.
constexpr MenuHeader AutoMenu(MenuAttributes attributes, std::u16string_view name = u"")
{
    return {0, name, attributes};
}
inline constexpr MenuEnd EndMenu;

inline constexpr MenuItemInfo Title{MenuItemKind::Title};
inline constexpr MenuItemInfo ColumnBreak{MenuItemKind::ColumnBreak};
inline constexpr MenuItemInfo RowBreak{MenuItemKind::RowBreak};

constexpr MenuItemInfo Caption(std::u16string_view key)
{
    return {.kind = MenuItemKind::Caption, .text = key};
}

constexpr MenuItemInfo Parameter(std::int32_t id, MenuItemOptions options = {})
{
    return {.kind = MenuItemKind::Parameter, .id = id, .options = options};
}

constexpr MenuItemInfo ReadOnly(std::int32_t id)
{
    return Parameter(id, {.isReadOnly = true});
}

constexpr MenuParameterRun Parameters(std::int32_t first, std::int32_t last)
{
    return {first, last};
}

constexpr MenuParameterRun ReadOnly(std::int32_t first, std::int32_t last)
{
    return {first, last, {.isReadOnly = true}};
}

/// Adds a control for each bit of the mask, the lowest bit first.
constexpr MenuItemInfo Bits(std::int32_t id, std::uint32_t mask)
{
    return {.kind = MenuItemKind::Parameter, .id = id, .bitMask = mask};
}

constexpr MenuItemInfo ReadOnlyPath(std::int32_t id, IndexPath path)
{
    return {.kind = MenuItemKind::ParameterPath, .id = id, .path = path, .options = {.isReadOnly = true}};
}

constexpr MenuItemInfo ParameterReference(std::int32_t id)
{
    return {.kind = MenuItemKind::ParameterReference, .id = id};
}

constexpr MenuItemInfo MethodButton(std::u16string_view name)
{
    return {.kind = MenuItemKind::MethodButton, .text = name};
}

} // namespace MenuRows
