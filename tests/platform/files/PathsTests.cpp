#include "platform/files/Paths.h"

#include <gtest/gtest.h>

namespace {

TEST(PathsTests, JoinsNames)
{
    EXPECT_EQ(u"/dir/f.xml", CombinePath(u"/dir", u"f.xml"));
    EXPECT_EQ(u"/dir/f.xml", CombinePath(u"/dir/", u"f.xml"));
    EXPECT_EQ(u"dir\\f.xml", CombinePath(u"dir\\", u"f.xml"));
    EXPECT_EQ(u"./f.xml", CombinePath(u"", u"f.xml"));
    EXPECT_EQ(u"a/b", JoinWithSlash(u"a", u"b"));
    EXPECT_EQ(u"a/b", JoinWithSlash(u"a/", u"b"));
    EXPECT_EQ(u"/b", JoinWithSlash(u"", u"b"));

    EXPECT_TRUE(IsAbsolutePath(u"/tmp"));
    EXPECT_TRUE(IsAbsolutePath(u"C:\\x"));
    EXPECT_FALSE(IsAbsolutePath(u".\\x"));
}

TEST(PathsTests, KnowsWhereAModuleLies)
{
    static const int programVariable = 0;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    EXPECT_EQ(program, GetModulePath(&programVariable));
    EXPECT_EQ(PathText(program.parent_path()) + u"/", GetModuleDirectory(&programVariable));

    EXPECT_EQ(u"libplatform", GetModuleBaseName(reinterpret_cast<const void*>(&GetModulePath)));
}

} // namespace
