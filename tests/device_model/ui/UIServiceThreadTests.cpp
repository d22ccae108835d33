#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/MenuBuilder.h"
#include "device_model/ui/UIService.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/device_model/methods/FakeOperations.h"

#include <thread>

namespace {

constexpr CPossibleEnumValue codes[] = {{0, u"zero"}, {1, u"one"}, {2, u"two"}, {3, u"three"}};
constexpr ParameterDefinition parameter{1, u"value", EValueType::Enum8, {}, {.values = codes}};
constexpr MenuRow rows[] = {MenuRows::Menu(100, u"page"), MenuRows::Parameter(1), MenuRows::EndMenu};
constexpr MenuTree tree{u"Test.UI", u"", rows};

} // namespace

using UIServiceThreadTests = DataSetFixture;

// The frame's thread asks for pages of both data sets and enters values, while the worker documents what arrives.
TEST_F(UIServiceThreadTests, AnswersForTheRightDataSet)
{
    CVirtualMemory offline(services, u"OfflineParameters", DataSetKind::Offline);
    parameters.AddVirtualMemory(offline, DataSetId::Offline);
    CParameterFactory(offline).CreateParameter(parameter);
    factory.CreateParameter(parameter);
    FakeOperations operations{services.GetNameLookup()};
    CMenuBuilder menus{services, parameters, operations};
    menus.AddMenuTree(tree);
    CUIService service{services, parameters, operations, menus};

    // The offline value is 3, the online one anything else.
    service.SetEngineeringValue(DataSetId::Offline, 1, u"3");
    memory.ForgetDeviceValues();
    memory.SetParameterRawValue(1, std::array<std::uint8_t, 1>{});
    const auto check = [&](DataSetId dataSet, std::u16string_view answer) {
        const Xml::Node control = GetXMLLoader().LoadFromString(answer).SelectSingleNode(u"/ViewData/ControlData");
        const std::u16string_view value = control.GetAttribute(u"value");
        EXPECT_EQ(value == u"3", dataSet == DataSetId::Offline);
        EXPECT_EQ(control.GetAttribute(u"selectedIndex"), value);
    };
    const auto request = [&](DataSetId dataSet) {
        for (int i = 0; i < 200; ++i) {
            check(dataSet, service.GetViewData(dataSet, u"<ListOfControls><Control tag='1'/></ListOfControls>"));
            check(dataSet, service.GetViewData(UserRoles::All, u"Test.UI", dataSet, 100));
        }
    };
    std::jthread worker(request, DataSetId::Online);
    std::jthread device([&] {
        for (int i = 0; i < 600; ++i) {
            const std::uint8_t value = i % 3;
            memory.SetParameterRawValue(1, {&value, 1});
        }
    });
    request(DataSetId::Offline);
    service.SetEngineeringValue(DataSetId::Online, 1, u"2");
}
