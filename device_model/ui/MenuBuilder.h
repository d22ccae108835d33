#pragma once

#include "device_model/ui/ILayoutBuilder.h"
#include "device_model/ui/IMenuBuilder.h"
#include "device_model/ui/MenuNode.h"
#include "platform/xml/Node.h"

#include <atomic>
#include <map>
#include <vector>

class ICommonServices;
class IOperations;
class IParameters;

/// Describes the user interfaces by their menus.
class CMenuBuilder final : public ILayoutBuilder, public IMenuBuilder
{
public:
    CMenuBuilder(ICommonServices& services, const IParameters& parameters, const IOperations& operations)
        : m_services(services), m_parameters(parameters), m_operations(operations)
    {
    }

    // IMenuBuilder
    void AddMenuTree(const MenuTree& tree) override;
    const MenuNode* FindMenu(std::int32_t id) const override;
    const MenuItemInfo* FindItem(std::int32_t id) const override;
    CPrimitiveParameter* FindPrimitiveParameter(DataSetId dataSet, std::int32_t id) const override;
    const MenuNode* FindMenuByName(UserRoles roles, std::u16string_view progId,
                                   std::u16string_view name) const override;
    void BuildContainerViewXml(const MenuNode& menu, const IVirtualMemory& dataSet,
                               const Xml::Node& parent) const override;

    // ILayoutBuilder
    std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) override;
    std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                            std::int32_t viewId) override;
    std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) override;
    void SetDevicePicture(std::u16string_view path) override { m_devicePicture = path; }

private:
    struct Tree
    {
        const MenuTree* definition;
        std::vector<MenuNode> menus;
    };

    void RegisterMenu(MenuNode& menu, std::u16string_view namePrefix);
    const Tree* FindTree(std::u16string_view progId) const;

    ICommonServices& m_services;
    const IParameters& m_parameters;
    const IOperations& m_operations;
    std::vector<Tree> m_trees;
    std::map<std::int32_t, const MenuNode*> m_menusById;
    std::map<std::int32_t, const MenuItemInfo*> m_itemsById;
    std::int32_t m_lastAutomaticId = 1000000;
    std::u16string m_devicePicture;
    /// These are the roles of the user who asked for a navigation last.
    std::atomic<UserRoles> m_roles = UserRoles::None;
};
