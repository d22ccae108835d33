#include "platform/com/Variant.h"
#include "tests/platform/text/CommaLocale.h"

#include <functional>

namespace {

class VariantTests : public CommaLocaleFixture
{
};

HRESULT ResultOf(const std::function<void()>& convert)
{
    try {
        convert();
        return S_OK;
    } catch (const ComError& error) {
        return error.Result();
    }
}

TEST_F(VariantTests, TurnsIntoText)
{
    const struct
    {
        Variant value;
        const char16_t* text;
    } cases[] = {
        {{}, u""},      {u"abc", u"abc"},      {true, u"-1"}, {std::int8_t(-5), u"-5"}, {4000000000u, u"4000000000"},
        {0.1f, u"0.1"}, {-1234.5, u"-1234.5"},
    };
    for (const auto& [value, text] : cases)
        EXPECT_EQ(text, ToText(value));
    EXPECT_EQ(DISP_E_TYPEMISMATCH, ResultOf([] { ToText(VariantValue::Null()); }));
}

TEST_F(VariantTests, TurnsIntoNumbersThatFit)
{
    EXPECT_EQ(255, ToNumber<std::uint8_t>(u"255"));
    EXPECT_EQ(0.5, ToNumber<double>(u"0.5"));
    EXPECT_EQ(7u, ToNumber<std::uint32_t>(std::int16_t(7)));
    EXPECT_EQ(0, ToNumber<int>({}));
    EXPECT_EQ(DISP_E_OVERFLOW, ResultOf([] { ToNumber<std::uint8_t>(u"256"); }));
    EXPECT_EQ(DISP_E_OVERFLOW, ResultOf([] { ToNumber<std::uint32_t>(-1); }));
    EXPECT_EQ(DISP_E_TYPEMISMATCH, ResultOf([] { ToNumber<std::uint8_t>(u"x"); }));
    EXPECT_EQ(DISP_E_TYPEMISMATCH, ResultOf([] { ToNumber<int>(1.5); }));
}

TEST_F(VariantTests, TurnsIntoDates)
{
    using namespace std::chrono_literals;
    EXPECT_EQ(2024y / 2 / 29, ToDate(u"2024-02-29"));
    for (const char16_t* text : {u"2023-02-29", u"2024/02/01", u"", u"2024-x2-01", u"abcd-02-01"})
        EXPECT_EQ(DISP_E_TYPEMISMATCH, ResultOf([text] { ToDate(text); }));
}

} // namespace
