#include "device_model/EnumParameter.h"
#include "device_model/ImageParameter.h"
#include "device_model/NumericParameter.h"
#include "positioner/HARTParameterInitializer.h"
#include "tests/device_model/DataSetFixture.h"

namespace {

class ParameterUpdatersTests : public DataSetFixture
{
protected:
    ParameterUpdatersTests()
    {
        CHARTParameterInitializer(memory, &services).Initialize();
        memory.ForgetDeviceValues();
    }

    void Set(std::int32_t id, std::uint16_t value)
    {
        memory.GetPrimitiveParameter(id).GetValueWrapper().SetUInt16(value);
    }
};

} // namespace

TEST_F(ParameterUpdatersTests, ShowTheStatusOfTheDevice)
{
    const std::pair<std::uint8_t, std::u16string_view> cases[] = {
        {0x08, u"NE107_Icon_ImagePath_0"}, {0x01, u"NE107_Icon_ImagePath_1"}, {0x10, u"NE107_Icon_ImagePath_2"},
        {0x20, u"NE107_Icon_ImagePath_3"}, {0x09, u"NE107_Icon_ImagePath_4"}, // several categories
        {0x0A, u"NE107_Icon_ImagePath_0"}, {0x06, u"NE107_Icon_ImagePath_4"}, // bits without a category
    };
    const auto& icon = dynamic_cast<CImageParameter&>(*memory.GetParameter(60001));
    for (const auto& [status, path] : cases) {
        memory.SetParameterRawValue(700, std::array{status});
        EXPECT_EQ(icon.GetImagePath(), path) << int{status};
    }

    memory.SetParameterRawValue(700, std::array<std::uint8_t, 1>{0x08});
    memory.ForgetDeviceValues();
    memory.RunUpdaters();
    EXPECT_EQ(icon.GetImagePath(), u"NE107_Icon_ImagePath_4") << "nobody knows the status";
}

// A page that is opened while the device is busy gets the icon of an unknown status.
TEST_F(ParameterUpdatersTests, RenewTheIconWhenTheStatusIsToldAgain)
{
    constexpr std::array<std::uint8_t, 1> failure = {0x08};
    memory.SetParameterRawValue(700, failure);
    memory.GetPrimitiveParameter(700).InvalidateValue();
    memory.RunUpdaters();
    TakeNotifications();
    memory.SetParameterRawValue(700, failure);
    const std::pair isNew(UpdateCode::DescriptionChanged, std::u16string(u"60001"));
    const auto notifications = TakeNotifications();
    EXPECT_EQ(std::ranges::count(notifications, isNew), 1);
    EXPECT_FALSE(std::ranges::count(notifications, std::pair(UpdateCode::ViewsOutdated, std::u16string(u"700"))))
        << "a page that is built anew asks for all its values again, and may be refused one";
    memory.RunUpdaters();
    EXPECT_FALSE(std::ranges::count(TakeNotifications(), isNew)) << "it is the same";
}

TEST_F(ParameterUpdatersTests, AdaptRangesAndChoicesToTheVariantOfTheDevice)
{
    struct
    {
        std::uint16_t variant00;
        std::uint16_t variant01;
        double maximum;
        std::u16string_view firstChoice;
    } const cases[] = {
        {50, 2, 4095, u"vDevCfgParm0D_1_EnumDescr"},
        {51, 2, 4095, u"vDevCfgParm0D_0_EnumDescr"},
        {51, 1, 65535, u"vDevCfgParm0D_1_EnumDescr"},
        {50, 1, 65535, u"vDevCfgParm0D_0_EnumDescr"},
    };
    for (const auto& [variant00, variant01, maximum, firstChoice] : cases) {
        Set(238, variant00);
        Set(239, variant01);
        for (const auto id : {243, 244})
            EXPECT_EQ(dynamic_cast<CNumericParameter&>(memory.GetNumericParameter(id)).GetRange().maximum, maximum);
        EXPECT_EQ(dynamic_cast<CEnumParameter&>(memory.GetPrimitiveParameter(321)).GetValueDescription(0), firstChoice);
    }
}

// 42 % is a valve that is nearly half open, and 42 mA would be more than open.
TEST_F(ParameterUpdatersTests, ShowTheSetpointInTheUnitOfTheDevice)
{
    const auto& setpoint = dynamic_cast<CNumericParameter&>(memory.GetNumericParameter(79));
    for (const auto& [unit, text, minimum, maximum] :
         {std::tuple(39, u"##vSpUnit_39_EnumDescr", 4.0, 21.6), {57, u"##Percent", 0.0, 110.0}}) {
        Set(80, unit);
        EXPECT_EQ(setpoint.GetUnit(), text);
        EXPECT_EQ(setpoint.GetRange().minimum, minimum);
        EXPECT_EQ(setpoint.GetRange().maximum, maximum);
    }
}

TEST_F(ParameterUpdatersTests, ShowTheDeviceVariableThatIsAssigned)
{
    auto& manipulatedVariable = memory.GetPrimitiveParameter(28);
    manipulatedVariable.SetVisible(false);
    Set(762, 2);
    EXPECT_TRUE(manipulatedVariable.IsVisible());
}

// HART says 250 for "not used".
TEST_F(ParameterUpdatersTests, KeepAnAssignmentThatLeadsNowhere)
{
    Set(763, 250);
    EXPECT_EQ(memory.GetPrimitiveParameter(763).GetEngineeringValue(), u"250");
    EXPECT_NO_THROW(memory.RunUpdaters());
}
