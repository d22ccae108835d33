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
    /// The menu's label.
    Title,
    Caption,
    StaticText,
    Image,
    /// One bit of a bit enumeration when there is a bit mask.
    Parameter,
    /// A parameter that is reached through collections and arrays.
    ParameterPath,
    FloatBar,
    MethodButton,
    CustomDialog,
    /// Has no control. It only says that the menu has to do with the parameter.
    ParameterReference,
    /// What follows goes to the second column.
    ColumnBreak,
    /// What follows starts a new row, in the first column.
    RowBreak,
};

struct MenuItemOptions
{
    /// A hidden item has no control.
    bool isVisible = true;
    bool isReadOnly = false;
    /// The control also offers the value of the offline data set.
    bool showInstanceDatasetIcon = false;
    /// A text control is as wide as its longest text.
    bool autoSize = false;
    bool horizontalBar = true;
    // -1 is none.
    std::int32_t controlWidth = -1;
    std::int32_t helpContextId = -1;
};

/// One control of a page, or a break between controls.
struct MenuItemInfo
{
    MenuItemKind kind;
    std::int32_t id = 0;
    /// The name of a method; else a text key.
    std::u16string_view text = u"";
    std::uint32_t bitMask = 0;
    IndexPath path{};
    MenuItemOptions options{};
};

struct MenuAttributes
{
    /// A text key; a "*" in front stands for the name of the menu.
    std::u16string_view label = u"*_Label";
    /// A hidden menu has no entry, nor have those below it. Its page can still be shown.
    bool isVisible = true;
    UserRoles roles = UserRoles::All;
    std::int32_t helpContextId = -1;
    /// Between two columns.
    bool verticalDivider = true;
    /// The menus in it are tabs of its page.
    bool isTabContainer = false;
};

struct MenuHeader
{
    /// 0 gives the menu the next automatic id.
    std::int32_t id;
    std::u16string_view name;
    MenuAttributes attributes{};
};

/// Parameters with consecutive ids, in either direction.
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

/// The menus of one user interface.
struct MenuTree
{
    std::u16string_view progId;
    /// Stands in front of the menus' names in the name lookup.
    std::u16string_view namePrefix;
    std::span<const MenuRow> rows;
    bool hideNavigation = false;
};

/// Whether every menu is closed and every row is inside one.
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
/// A menu that nobody refers to.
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

/// A control for each bit of the mask, the lowest first.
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
