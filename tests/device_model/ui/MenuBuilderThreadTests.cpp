/*
 * Two threads request layouts from one CMenuBuilder, each for its own data set, while a third
 * writes raw values. Each page must stay the same throughout, which fails if one request's data
 * set, view or half-built document leaks into another.
 */
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/MenuBuilder.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/device_model/methods/FakeOperations.h"

#include <thread>

namespace {

using namespace MenuRows;

constexpr ParameterDefinition parameter{1, u"value", EValueType::UInt8, {}, {.range = {0, 10}}};
constexpr MenuRow rows[] = {
    Menu(100, u"first"), Parameter(1), EndMenu, Menu(200, u"second"), Title, Parameter(1), EndMenu,
};
constexpr MenuTree tree{u"Test.UI", u"", rows};

} // namespace

using MenuBuilderThreadTests = DataSetFixture;

// The frame's thread asks for pages while the worker documents, and values arrive.
TEST_F(MenuBuilderThreadTests, KeepsRequestsApart)
{
    CVirtualMemory offline(services, u"OfflineParameters", DataSetKind::Offline);
    parameters.AddVirtualMemory(offline, DataSetId::Offline);
    // Hiding the value offline makes the two data sets' pages differ, so that a mix-up can be
    // noticed.
    CParameterFactory(offline).CreateParameter(parameter).SetVisible(false);
    factory.CreateParameter(parameter);
    FakeOperations operations{services.GetNameLookup()};
    CMenuBuilder menus{services, parameters, operations};
    menus.AddMenuTree(tree);

    const auto request = [&](DataSetId dataSet, std::int32_t viewId) {
        const auto getPage = [&] {
            return menus.GetViewLayoutDescription(UserRoles::All, u"Test.UI", dataSet, viewId);
        };
        // Fetched while the other threads may already be running; the check after the loop proves
        // that this reference itself belongs to the right data set.
        const std::u16string page = getPage();
        for (int i = 0; i < 200; ++i) {
            EXPECT_EQ(getPage(), page);
            menus.GetLayoutDescription(UserRoles::All, u"Test.UI", dataSet);
            menus.GetNavigationLayoutDescription(u"Test.UI", dataSet);
        }
        const bool isShown = page.find(u"FdtNumericControl") != std::u16string::npos;
        EXPECT_EQ(isShown, dataSet == DataSetId::Online);
    };
    // Both threads are declared after everything they refer to, so their destructors join them
    // before any of it is destroyed.
    std::jthread worker(request, DataSetId::Offline, 200);
    std::jthread device([&] {
        // The limit of 200 fits the 8-bit counter; from 256 on the loop would never end.
        for (std::uint8_t i = 0; i < 200; ++i)
            memory.SetParameterRawValue(1, {&i, 1});
    });
    request(DataSetId::Online, 100);
}
