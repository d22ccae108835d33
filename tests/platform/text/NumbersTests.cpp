#include "platform/text/Numbers.h"
#include "tests/platform/text/CommaLocale.h"

namespace {

class NumbersTests : public CommaLocaleFixture
{
};

constexpr auto Malformed = std::errc::invalid_argument;
constexpr auto OutOfRange = std::errc::result_out_of_range;

TEST_F(NumbersTests, ReadsRealsWithAPoint)
{
    const struct
    {
        const char16_t* text;
        double value;
        std::errc error;
    } cases[] = {
        {u"0.5", 0.5, {}},         {u"-12.25e2", -1225, {}},  {u"0,5", 0, Malformed}, {u"", 0, Malformed},
        {u" 1", 0, Malformed},     {u"1 ", 0, Malformed},     {u"nan", 0, Malformed}, {u"-inf", 0, Malformed},
        {u"1e999", 0, OutOfRange}, {u"\u0131", 0, Malformed},
    };
    for (const auto& [text, value, error] : cases) {
        const auto number = ParseNumber<double>(text);
        EXPECT_EQ(error, number.error);
        EXPECT_EQ(value, number.value);
    }
}

TEST_F(NumbersTests, ReadsIntegersThatFitTheirType)
{
    EXPECT_EQ(-128, ParseNumber<std::int8_t>(u"-128").value);
    EXPECT_EQ(OutOfRange, ParseNumber<std::int8_t>(u"128").error);
    EXPECT_EQ(Malformed, ParseNumber<std::uint32_t>(u"-1").error);
    EXPECT_EQ(0xFFu, ParseNumber<std::uint32_t>(u"fF", 16).value);
    EXPECT_EQ(Malformed, ParseNumber<int>(u"1.0").error);
    EXPECT_EQ(Malformed, ParseNumber<int>(u"99999999999x").error);
}

} // namespace
