#include "platform/files/NativePath.h"

#include <fstream>
#include <gtest/gtest.h>

TEST(NativePath, FindsFilesThatAreWrittenWithBackslashesAndOtherLetterCase)
{
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "NativePath";
    std::filesystem::create_directories(folder / "NLS");
    std::ofstream(folder / "NLS/Language.xml") << "<a/>";

    struct
    {
        const char16_t* written;
        const char* expected;
    } const cases[] = {
        {u"/NLS/Language.xml", "NLS/Language.xml"},   {u"\\NLS\\Language.xml", "NLS/Language.xml"},
        {u"\\nls\\LANGUAGE.XML", "NLS/Language.xml"}, {u"\\nls\\New.xml", "NLS/New.xml"},
        {u"\\New\\New.xml", "New/New.xml"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(NativePath(folder.u16string() + c.written), folder / c.expected);
    std::filesystem::remove_all(folder);
}

TEST(NativePath, KeepsARelativePathRelative)
{
    EXPECT_EQ(NativePath(u".\\nowhere\\a.xml"), "./nowhere/a.xml");
    EXPECT_EQ(NativePath(u""), "");
}
