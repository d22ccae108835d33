#include "platform/text/Text.h"
#include "platform/text/Utf8.h"

#include <gtest/gtest.h>

namespace {

TEST(TextTest, IsAbsentOrEmpty)
{
    const Text absent = nullptr;
    const Text empty = u"";
    EXPECT_TRUE(absent.IsNull());
    EXPECT_FALSE(empty.IsNull());
    EXPECT_TRUE(Text(static_cast<const char16_t*>(nullptr)).IsNull());
    EXPECT_EQ(absent, empty);
    EXPECT_EQ(u"", absent.ToString());
    EXPECT_LT(absent, Text(u"a"));
    EXPECT_EQ(Text(u"ab"), u"ab");
    EXPECT_NE(Text(u"ab"), u"AB");
}

TEST(Utf8Test, KeepsEveryCharacter)
{
    for (const std::u16string_view text : {u"", u"\u007F\u0080\u07FF\u0800\uFFFF", u"\U00010000\U0010FFFF"})
        EXPECT_EQ(text, FromUtf8(ToUtf8(text)));
    EXPECT_EQ("\xC2\xB5\xE2\x82\xAC\xF0\x9F\x94\xA7", ToUtf8(u"\u00B5\u20AC\U0001F527"));
}

TEST(Utf8Test, ReplacesWhatIsMalformed)
{
    const struct
    {
        std::string_view bytes;
        std::u16string_view text;
    } cases[] = {
        {"\xB5x", u"\uFFFDx"},           {"\xC3", u"\uFFFD"},         {"\xE2\x82x", u"\uFFFDx"},
        {"\xC0\x80", u"\uFFFD\uFFFD"},   {"\xE0\x80\x80", u"\uFFFD"}, {"\xED\xA0\x80", u"\uFFFD"},
        {"\xF4\x90\x80\x80", u"\uFFFD"}, {"\xFFx", u"\uFFFDx"},
    };
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(text, FromUtf8(bytes));

    const char16_t lonelySurrogates[] = {0xDC00, u'x', 0xD800, 0};
    EXPECT_EQ("\xEF\xBF\xBDx\xEF\xBF\xBD", ToUtf8(lonelySurrogates));
}

} // namespace
