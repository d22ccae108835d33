#include "platform/files/NativePath.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(NativePathTests, FindsFilesThatAreWrittenWithBackslashesAndOtherLetterCase)
{
    const TemporaryFolder folder;
    folder.Write("NLS/Language.xml", "<a/>");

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
        EXPECT_EQ(NativePath(PathText(folder.Path()) + c.written), folder.Path() / c.expected);
}

TEST(NativePathTests, KeepsARelativePathRelative)
{
    EXPECT_EQ(NativePath(u".\\nowhere\\a.xml"), "./nowhere/a.xml");
    EXPECT_EQ(NativePath(u""), "");
}
