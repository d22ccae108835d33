#include "platform/text/Text.h"

#include <gtest/gtest.h>

namespace {

TEST(TextTests, IsAbsentOrEmpty)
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

} // namespace
