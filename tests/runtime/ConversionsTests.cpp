#include "runtime/Conversions.h"
#include "tests/platform/text/CommaLocale.h"

#include <functional>
#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

class ConversionsTests : public CommaLocaleFixture
{
};

TEST_F(ConversionsTests, ReadsNumbers)
{
    EXPECT_EQ(12, CConversions::to_long(u" +12"));
    EXPECT_EQ(-2147483647 - 1, CConversions::to_long(u"-2147483648"));
    EXPECT_EQ(0x1F, CConversions::to_long(u"0x1f", 16));
    EXPECT_EQ(-0x1F, CConversions::to_long(u"-0X1F", 0));
    EXPECT_EQ(017, CConversions::to_long(u"017", 0));
    EXPECT_EQ(0, CConversions::to_long(u"0", 0));
    EXPECT_EQ(17, CConversions::to_long(u"17", 0));
    EXPECT_EQ(4294967295u, CConversions::to_ulong(u"4294967295"));
    EXPECT_EQ(4294967295u, CConversions::to_ulong(u" -1"));
    EXPECT_EQ(65535, CConversions::to_ushort(u"65535"));
    EXPECT_EQ(255, CConversions::to_byte(u"255"));
    EXPECT_EQ(-1.5, CConversions::to_double(u" -1.5"));
    EXPECT_EQ(0.1, CConversions::to_double(CConversions::double_to_string(0.1)));
}

TEST_F(ConversionsTests, RefusesWhatIsNoNumberOfThatSize)
{
    const std::string notValid = "Input format is not valid";
    const std::string outOfRange = "Value is out of range";
    const struct
    {
        std::function<void()> convert;
        std::string message;
    } cases[] = {
        {[] { CConversions::to_long(u"12 "); }, notValid},
        {[] { CConversions::to_long(u"+-1"); }, notValid},
        {[] { CConversions::to_long(u"0x", 16); }, notValid},
        {[] { CConversions::to_long(u"08", 0); }, notValid},
        {[] { CConversions::to_long(u"2147483648"); }, outOfRange},
        {[] { CConversions::to_long(u"99999999999999999999999"); }, outOfRange},
        {[] { CConversions::to_ulong(u"-1"); }, notValid},
        {[] { CConversions::to_ulong(u"4294967296"); }, outOfRange},
        {[] { CConversions::to_ushort(u"65536"); }, outOfRange},
        {[] { CConversions::to_byte(u"256"); }, outOfRange},
        {[] { CConversions::to_double(u"1,5"); }, notValid},
        {[] { CConversions::to_double(u"1e999"); }, outOfRange},
        {[] { CConversions::to_bool(u"TRUE"); }, notValid},
        {[] { CConversions::to_byte_array(u"0G"); }, notValid},
    };
    for (const auto& [convert, message] : cases)
        EXPECT_THAT(convert, testing::ThrowsMessage<std::runtime_error>(message));

    EXPECT_THAT([] { CConversions::to_long(u""); }, testing::ThrowsMessage<std::invalid_argument>("Input is empty"));
    EXPECT_THAT([] { CConversions::to_double(u""); }, testing::ThrowsMessage<std::invalid_argument>("Input is empty"));
    EXPECT_THROW(CConversions::to_byte_array(u"0AB"), std::invalid_argument);
}

TEST_F(ConversionsTests, TurnsBytesIntoDigitsAndBack)
{
    EXPECT_EQ(u"00AB10", CConversions::bytes_to_hex_string(std::vector<std::uint8_t>{0x00, 0xAB, 0x10}));
    EXPECT_THAT(CConversions::to_byte_array(u"00ab10"), ElementsAre(0x00, 0xAB, 0x10));
    EXPECT_THAT(CConversions::to_byte_array(u"0A B1", true), ElementsAre(0x0A, 0xB1));
    EXPECT_THAT(CConversions::to_byte_array(u" 5-1"), ElementsAre(0x05, 0xFF));
    EXPECT_THAT(CConversions::to_byte_array(u""), ElementsAre());
}

TEST_F(ConversionsTests, WritesValues)
{
    EXPECT_EQ(u"0.100000000000000006", CConversions::double_to_string(0.1));
    EXPECT_EQ(u"-2147483648", CConversions::long_to_string(-2147483647 - 1));
    EXPECT_EQ(u"VARIANT_FALSE", CConversions::variant_bool_to_string(1));
    EXPECT_EQ(u"VARIANT_TRUE", CConversions::variant_bool_to_string(-1));
}

} // namespace
