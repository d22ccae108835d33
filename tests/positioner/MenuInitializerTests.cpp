#include "device_model/ui/MenuBuilder.h"
#include "platform/text/Format.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/MenuInitializer.h"
#include "positioner/menus/MenuTables.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/device_model/methods/FakeOperations.h"
#include "tests/runtime/InstalledTexts.h"

#include <map>
#include <set>

namespace {

class MenuInitializerTests : public DataSetFixture
{
protected:
    MenuInitializerTests()
    {
        // The texts of the program itself, as a user would see them.
        GetLanguageSupport().SetLanguageFromFile(CombinePath(GetModuleDirectory(&anchor), u"NLS/Language.xml"), u"9",
                                                 false);
        CHARTParameterInitializer(memory, &services).Initialize();
        CMenuInitializer(menus, services.GetNameLookup()).Initialize();
    }
    ~MenuInitializerTests() override { GetLanguageSupport().Clear(); }

    Xml::Document GetNavigation(std::u16string_view progId)
    {
        return GetXMLLoader().LoadFromString(menus.GetLayoutDescription(UserRoles::All, progId, DataSetId::Online));
    }
    Xml::Document GetPage(std::u16string_view progId, std::int32_t viewId)
    {
        return GetXMLLoader().LoadFromString(
            menus.GetViewLayoutDescription(UserRoles::All, progId, DataSetId::Online, viewId));
    }

    static constexpr char anchor = 0;
    FakeOperations operations{services.GetNameLookup()};
    CMenuBuilder menus{services, parameters, operations};
};

template <typename Function>
void ForEachMenu(std::span<const MenuNode> menus, const Function& function)
{
    for (const MenuNode& menu : menus) {
        function(menu);
        ForEachMenu(menu.menus, function);
    }
}

std::string_view KindOf(const MenuItemInfo& item)
{
    switch (item.kind) {
    case MenuItemKind::Title:
    case MenuItemKind::Caption:
        return "texts";
    case MenuItemKind::Parameter:
        return item.bitMask != 0 ? "bits" : "parameters";
    case MenuItemKind::ParameterPath:
        return "paths";
    case MenuItemKind::MethodButton:
        return "methods";
    case MenuItemKind::ColumnBreak:
        return "column breaks";
    case MenuItemKind::RowBreak:
        return "row breaks";
    default:
        return "others";
    }
}

/// What a user would see of missing texts.
std::vector<std::string> FindMissingTexts(const Xml::Document& layout)
{
    std::vector<std::string> missing;
    for (const Xml::Node& attribute : layout.SelectNodes(u"//@*")) {
        const bool isPageLabel = attribute.Name() == u"label" && attribute.Parent().Name() == u"GenericView";
        if (!isPageLabel && attribute.Value().starts_with(u"##"))
            missing.push_back(ToUtf8(attribute.Value()));
    }
    return missing;
}

} // namespace

TEST_F(MenuInitializerTests, HasAllMenusAndItems)
{
    std::map<std::string_view, int> counts;
    std::set<std::int32_t> ids;
    for (const MenuTree* tree : {&onlineMenus, &offlineMenus}) {
        ForEachMenu(BuildMenuNodes(*tree), [&](const MenuNode& menu) {
            ++counts["menus"];
            ids.insert(menu.header.id);
            for (const MenuItemInfo& item : menu.items)
                ++counts[KindOf(item)];
        });
    }
    EXPECT_EQ(ids.size(), 57U);
    EXPECT_EQ(counts, (std::map<std::string_view, int>{{"menus", 60},
                                                       {"parameters", 304},
                                                       {"bits", 51},
                                                       {"paths", 4},
                                                       {"methods", 46},
                                                       {"texts", 71},
                                                       {"column breaks", 8},
                                                       {"row breaks", 6}}));
    EXPECT_EQ(std::size(methodNames), 58U);
}

// The device model has no methods yet, so pages lack their buttons.
TEST_F(MenuInitializerTests, LaysOutEveryPageWithTexts)
{
    const auto isBreak = [](const MenuItemInfo& item) {
        return item.kind == MenuItemKind::ColumnBreak || item.kind == MenuItemKind::RowBreak;
    };
    for (const MenuTree* tree : {&onlineMenus, &offlineMenus}) {
        const Xml::Document navigation = GetNavigation(tree->progId);
        EXPECT_EQ(FindMissingTexts(navigation), std::vector<std::string>());

        std::set<std::int32_t> seen;
        ForEachMenu(BuildMenuNodes(*tree), [&](const MenuNode& menu) {
            const std::u16string id = Format(u"%d", menu.header.id);
            const Xml::Node entry = navigation.SelectSingleNode(u"//Entry[@assignedApplicationViewId='" + id + u"']");
            EXPECT_EQ(static_cast<bool>(entry), menu.header.attributes.isVisible) << menu.header.id;
            if (!seen.insert(menu.header.id).second)
                return;

            const Xml::Document layout = GetPage(tree->progId, menu.header.id);
            EXPECT_EQ(FindMissingTexts(layout), std::vector<std::string>()) << menu.header.id;
            const Xml::Node page = layout.SelectSingleNode(u"//GenericView[@viewId='" + id + u"']");
            ASSERT_TRUE(page) << menu.header.id;
            EXPECT_EQ(page.Children().size(), std::ranges::count_if(menu.items,
                                                                    [&](const MenuItemInfo& item) {
                                                                        return !isBreak(item) &&
                                                                               item.kind != MenuItemKind::MethodButton;
                                                                    }))
                << menu.header.id;
        });
    }
}
