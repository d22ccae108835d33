#include "device_model/ui/MenuBuilder.h"

#include "device_model/ICommonServices.h"
#include "device_model/INameLookup.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ParameterBase.h"
#include "device_model/ui/MenuPageWriter.h"
#include "device_model/ui/ParameterState.h"
#include "interfaces/ui/DataState.h"
#include "interfaces/ui/DocumentNames.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

using namespace Ui;

namespace {

constexpr std::u16string_view emptyWindow =
    u"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'>\t<GenericView viewId='0' "
    u"layoutManager='SingleColumnLayout'/></ApplicationArea></UILayoutDescription>";
constexpr std::u16string_view emptyNavigation = u"<UILayoutDescription><NavigationArea/></UILayoutDescription>";

struct MenuState
{
    DataState status = DataState::Normal;
    std::u16string semanticError{};
};

/// Says whose roles count for the navigation, and which data set has the values.
struct NavigationRequest
{
    const IVirtualMemory& dataSet;
    UserRoles roles;
};

bool ShowsParameter(const MenuItemInfo& item)
{
    // The device status says something about the device, not about the page.
    return item.options.isVisible &&
           (item.kind == MenuItemKind::Parameter || item.kind == MenuItemKind::ParameterPath) && item.id != 0;
}

/// Stops at a value that isn't available, because that is the most urgent state.
MenuState ComputeDataStatus(const IVirtualMemory& dataSet, const MenuNode& menu)
{
    MenuState state;
    bool isAnyWrong = false;
    bool isAnyModified = false;
    for (const MenuItemInfo& item : menu.items) {
        const CParameterBase* const parameter = ShowsParameter(item) ? dataSet.GetParameter(item.id) : nullptr;
        if (!parameter)
            continue;

        const ParameterState value = EvaluateParameterState(*parameter);
        if (value.semanticError)
            state.semanticError = *value.semanticError;
        if (!value.isAvailable) {
            state.status = isAnyWrong && isAnyModified ? DataState::ModifiedAndWrong : DataState::NotAvailable;
            return state;
        }
        isAnyWrong |= value.semanticError.has_value();
        isAnyModified |= value.isModified;
    }
    if (isAnyWrong)
        state.status = isAnyModified ? DataState::ModifiedAndWrong : DataState::SemanticError;
    else if (isAnyModified)
        state.status = DataState::Modified;
    return state;
}

bool IsShown(const MenuNode& menu, UserRoles roles)
{
    return menu.header.attributes.isVisible && HaveCommonRole(menu.header.attributes.roles, roles);
}

void AddNavigationEntries(const NavigationRequest& request, std::span<const MenuNode> menus, const Xml::Node& parent)
{
    for (const MenuNode& menu : menus) {
        if (!IsShown(menu, request.roles))
            continue;
        const MenuState state = ComputeDataStatus(request.dataSet, menu);
        Xml::Node entry = CXMLUtilities::AddElement(parent, Element::Entry,
                                                    {{Attribute::Label, GetLanguageText(menu.GetLabelKey())},
                                                     {Attribute::AssignedApplicationViewId, menu.header.id},
                                                     {Attribute::DataStatus, static_cast<std::int32_t>(state.status)},
                                                     {Attribute::SemanticError, state.semanticError}});
        if (parent.Name() == Element::NavigationArea)
            entry.SetAttribute(Attribute::Tag, u"RootItem");
        AddNavigationEntries(request, menu.menus, entry);
    }
}

/// Adds the states as a flat list, in which each menu follows its submenus. A menu gets the most urgent state of its
/// own page and of its submenus. Returns the most urgent state of all.
DataState AddNavigationStates(const NavigationRequest& request, std::span<const MenuNode> menus,
                              const Xml::Node& navigation)
{
    DataState worst = DataState::Normal;
    for (const MenuNode& menu : menus) {
        if (!IsShown(menu, request.roles))
            continue;
        const MenuState state = ComputeDataStatus(request.dataSet, menu);
        const DataState status = std::max(state.status, AddNavigationStates(request, menu.menus, navigation));
        CXMLUtilities::AddElement(navigation, Element::ApplicationView,
                                  {{Attribute::StateViewId, menu.header.id},
                                   {Attribute::State, static_cast<std::int32_t>(status)},
                                   {Attribute::SemanticError, state.semanticError}});
        worst = std::max(worst, status);
    }
    return worst;
}

/// Returns the first menu that one of the roles may see, even if it is hidden in the navigation.
const MenuNode* FindShownMenu(std::span<const MenuNode> menus, UserRoles roles, std::int32_t id)
{
    for (const MenuNode& menu : menus) {
        if (menu.header.id == id && HaveCommonRole(menu.header.attributes.roles, roles))
            return &menu;
        if (const MenuNode* const found = FindShownMenu(menu.menus, roles, id))
            return found;
    }
    return nullptr;
}

Xml::Document StartLayout(const MenuTree& tree)
{
    Xml::Document layout = GetXMLLoader().LoadFromString(emptyWindow);
    layout.DocumentElement().SetAttribute(Attribute::ProgId, tree.progId);
    layout.DocumentElement()
        .SelectSingleNode(Element::NavigationArea)
        .SetAttribute(Attribute::Hide, tree.hideNavigation);
    return layout;
}

Xml::Node AddPage(const MenuNode& menu, const Xml::Node& parent)
{
    const MenuAttributes& attributes = menu.header.attributes;
    // Only tabs show their label. For other pages, the key is in braces, so that it has no text.
    const bool isTab = parent.Name() == Element::TabbedContainer;
    const std::u16string labelKey = isTab ? menu.GetLabelKey() : u'{' + menu.GetLabelKey() + u'}';
    Xml::Node page = CXMLUtilities::AddElement(
        parent, Element::GenericView,
        {{Attribute::ViewId, menu.header.id},
         {Attribute::Label, GetLanguageText(labelKey)},
         {Attribute::LayoutManager, menu.HasTwoColumns() ? Layout::DoubleColumn : Layout::SingleColumn}});
    if (menu.HasTwoColumns())
        page.SetAttribute(Attribute::VerticalDivider, attributes.verticalDivider);
    if (attributes.helpContextId >= 0)
        page.SetAttribute(Attribute::ViewHelpContextId, attributes.helpContextId);
    return page;
}

} // namespace

void CMenuBuilder::AddMenuTree(const MenuTree& tree)
{
    m_trees.push_back({&tree, BuildMenuNodes(tree)});
    for (MenuNode& menu : m_trees.back().menus)
        RegisterMenu(menu, tree.namePrefix);
}

void CMenuBuilder::RegisterMenu(MenuNode& menu, std::u16string_view namePrefix)
{
    auto& [id, name, attributes] = menu.header;
    if (id == 0)
        id = ++m_lastAutomaticId;
    else
        m_menusById[id] = &menu;
    m_services.GetNameLookup().AddName(id, name.empty() ? Format(u"MenuItem%d", id)
                                                        : std::u16string(namePrefix).append(name));
    for (const MenuItemInfo& item : menu.items) {
        if (item.id != 0)
            m_itemsById[item.id] = &item;
    }
    for (MenuNode& tab : menu.tabs)
        RegisterMenu(tab, namePrefix);
    for (MenuNode& submenu : menu.menus)
        RegisterMenu(submenu, namePrefix);
}

const MenuNode* CMenuBuilder::FindMenu(std::int32_t id) const
{
    const auto found = m_menusById.find(id);
    return found == m_menusById.end() ? nullptr : found->second;
}

const MenuItemInfo* CMenuBuilder::FindItem(std::int32_t id) const
{
    const auto found = m_itemsById.find(id);
    return found == m_itemsById.end() ? nullptr : found->second;
}

CPrimitiveParameter* CMenuBuilder::FindPrimitiveParameter(DataSetId dataSet, std::int32_t id) const
{
    return m_parameters.GetVirtualMemory(dataSet).FindPrimitiveParameter(id);
}

const MenuNode* CMenuBuilder::FindMenuByName(UserRoles roles, std::u16string_view progId,
                                             std::u16string_view name) const
{
    const Tree* const tree = FindTree(progId);
    const INameLookup& names = m_services.GetNameLookup();
    return tree && names.HasName(name) ? FindShownMenu(tree->menus, roles, names.GetIDForName(name)) : nullptr;
}

void CMenuBuilder::BuildContainerViewXml(const MenuNode& menu, const IVirtualMemory& dataSet,
                                         const Xml::Node& parent) const
{
    if (menu.header.attributes.isTabContainer) {
        if (menu.tabs.empty())
            return;
        const Xml::Node tabs =
            CXMLUtilities::AddElement(parent, Element::TabbedContainer, {{Attribute::ViewId, menu.header.id}});
        for (const MenuNode& tab : menu.tabs) {
            if (tab.header.attributes.isVisible)
                BuildContainerViewXml(tab, dataSet, tabs);
        }
        return;
    }

    const std::u16string id = CConversions::long_to_string(menu.header.id);
    Xml::Node page = parent.SelectSingleNode(u"./GenericView[@viewId='" + id + u"']");
    if (!page)
        page = AddPage(menu, parent);
    CMenuPageWriter(dataSet, m_operations, page).WriteControls(menu, m_devicePicture);
}

std::u16string CMenuBuilder::GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet)
{
    const NavigationRequest request{m_parameters.GetVirtualMemory(dataSet), roles};
    m_roles = roles;
    const Tree* const tree = FindTree(progId);
    if (!tree)
        return std::u16string(emptyWindow);

    const Xml::Document layout = StartLayout(*tree->definition);
    try {
        AddNavigationEntries(request, tree->menus, layout.DocumentElement().SelectSingleNode(Element::NavigationArea));
    } catch (...) {
        LogCurrentException(u"");
    }
    return layout.ToXml();
}

std::u16string CMenuBuilder::GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                      std::int32_t viewId)
{
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(dataSet);
    const Tree* const tree = FindTree(progId);
    const MenuNode* const menu = tree ? FindShownMenu(tree->menus, roles, viewId) : nullptr;
    if (!menu)
        return std::u16string(emptyWindow);

    try {
        const Xml::Document layout = StartLayout(*tree->definition);
        BuildContainerViewXml(*menu, memory, layout.DocumentElement().SelectSingleNode(Element::ApplicationArea));
        return layout.ToXml();
    } catch (...) {
        LogCurrentException(u"");
        return std::u16string(emptyWindow);
    }
}

std::u16string CMenuBuilder::GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet)
{
    const Xml::Document layout = GetXMLLoader().LoadFromString(emptyNavigation);
    try {
        if (const Tree* const tree = FindTree(progId))
            AddNavigationStates({m_parameters.GetVirtualMemory(dataSet), m_roles}, tree->menus,
                                layout.DocumentElement().SelectSingleNode(Element::NavigationArea));
    } catch (...) {
        LogCurrentException(u"");
    }
    return layout.ToXml();
}

const CMenuBuilder::Tree* CMenuBuilder::FindTree(std::u16string_view progId) const
{
    const auto found = std::ranges::find(m_trees, progId, [](const Tree& tree) { return tree.definition->progId; });
    return found == m_trees.end() ? nullptr : &*found;
}
