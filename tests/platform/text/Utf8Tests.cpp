#include "platform/text/Utf8.h"

#include <gtest/gtest.h>

namespace {

TEST(Utf8Tests, ConvertsBothWays)
{
    const std::u16string long16 = u"0123456789abcdef0123456789abcdef";
    const std::string long8 = "0123456789abcdef0123456789abcdef";
    const std::pair<std::u16string, std::string> pairs[] = {
        {u"", ""},
        {u"a\u00fc\u20ac\U0001F600z", "a\xC3\xBC\xE2\x82\xAC\xF0\x9F\x98\x80z"},
        {long16 + u"\u00fc" + long16 + u"b", long8 + "\xC3\xBC" + long8 + "b"},
        {u"012345678901234\u00ff", "012345678901234\xC3\xBF"},
    };
    for (const auto& [text, bytes] : pairs) {
        EXPECT_EQ(ToUtf8(text), bytes);
        EXPECT_EQ(FromUtf8(bytes), text);
    }
}

TEST(Utf8Tests, KeepsEveryCharacter)
{
    for (const std::u16string_view text : {u"", u"\u007F\u0080\u07FF\u0800\uFFFF", u"\U00010000\U0010FFFF"})
        EXPECT_EQ(text, FromUtf8(ToUtf8(text)));
    EXPECT_EQ("\xC2\xB5\xE2\x82\xAC\xF0\x9F\x94\xA7", ToUtf8(u"\u00B5\u20AC\U0001F527"));
}

TEST(Utf8Tests, ReplacesWhatIsMalformed)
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

    EXPECT_EQ(ToUtf8(std::u16string{0xD800, u'a', 0xDC00, 0xD800}), "\xEF\xBF\xBD"
                                                                    "a\xEF\xBF\xBD\xEF\xBF\xBD");
    for (const char* bytes : {"\x80", "\xC3", "\xC0\x80", "\xE0\x80\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xFF"}) {
        const std::u16string text = FromUtf8(std::string("a") + bytes + "b");
        EXPECT_EQ(text.front(), u'a');
        EXPECT_EQ(text[1], u'\xFFFD');
        EXPECT_EQ(text.back(), u'b');
    }
}

} // namespace
