#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "tests/platform/text/CommaLocale.h"

#include <limits>

namespace {

class FormatTests : public CommaLocaleFixture
{
};

struct FormatCase
{
    std::u16string text;
    const char16_t* expected;
};

TEST_F(FormatTests, FillsPlaceholders)
{
    const double infinity = std::numeric_limits<double>::infinity();
    const FormatCase cases[] = {
        {Format(u"%s = %d %%", u"Travel", 42), u"Travel = 42 %"},
        {Format(u"%d %i %ld %I64d", std::int8_t(-1), -2, -3, std::numeric_limits<std::int64_t>::min()),
         u"-1 -2 -3 -9223372036854775808"},
        {Format(u"%u %lu", std::numeric_limits<std::uint64_t>::max(), std::uint8_t(7)), u"18446744073709551615 7"},
        {Format(u"%02X%02X %x %08X", std::int8_t(-1), 10, 0xABC, -2147467259), u"FF0A abc 80004005"},
        {Format(u"%u", -1), u"4294967295"},
        {Format(u"%04d-%02d-%02d", 2024, 3, 9), u"2024-03-09"},
        {Format(u"[%7d][%-4d][%04d]", -42, 7, -7), u"[    -42][7   ][-007]"},
        {Format(u"[%5.1f][%6.2f][%7.3f][%01.2f]", 1.25, -0.5, 3.14159, 0.005), u"[  1.2][ -0.50][  3.142][0.01]"},
        {Format(u"[%5.f][%5.0f]", 12.6, 0.4), u"[   13][    0]"},
        {Format(u"%f %g %G", 1.5, 1e-10, 1e20), u"1.500000 1e-10 1E+20"},
        {Format(u"%.18g %.18g", 0.1, 100.0), u"0.100000000000000006 100"},
        {Format(u"%f", std::numeric_limits<double>::max()).substr(0, 8), u"17976931"},
        {Format(u"[%05.1f]", -infinity), u"[ -inf]"},
        {Format(u"[%4s][%.2s]", u"\u00B5", u"abc"), u"[   \u00B5][ab]"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(ToUtf8(expected), ToUtf8(text));
}

TEST_F(FormatTests, LeavesWrongPlaceholdersInTheText)
{
    const FormatCase cases[] = {
        {Format(u"%s and %d", 1, 2), u"%s and 2"},
        {Format(u"%5.1f %u %d", u"text", 0.5, 7), u"%5.1f %u 7"},
        {Format(u"%d %d", 1), u"1 %d"},
        {Format(u"%n %p %*d %1$s %d", 1), u"%n %p %*d %1$s 1"},
        {Format(u"100 % or 5%-%d %", 1), u"100 % or 5%-1 %"},
        {Format(u"%99999999999d %.99999999999f %d", 1, 0.5, 3), u"%99999999999d %.99999999999f 3"},
        {Format(u"%-05."), u"%-05."},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(ToUtf8(expected), ToUtf8(text));
}

} // namespace
