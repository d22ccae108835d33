#include "core/SupportedLanguage.h"
#include "platform/text/Utf8.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(SupportedLanguageTests, FindsTheNearestLanguage)
{
    struct Case
    {
        std::string listed;
        std::u16string_view wanted;
        std::string found;
        bool isSupported;
    };
    const TemporaryFolder folder;
    for (const auto& [listed, wanted, found, isSupported] : {
             Case{"2055", u"2055", "2055", true}, Case{"7", u"2055", "7", true}, Case{"1031", u"2055", "9", false},
             Case{"9", u"' or '1'='1", "9", true}, // No number: nothing is known against it.
         }) {
        folder.Write("languages.xml", "<a><languages><language lcid='" + listed + "'/></languages></a>");
        const SupportedLanguage language = FindSupportedLanguage(folder / u"languages.xml", wanted);
        EXPECT_EQ(ToUtf8(language.id), found) << ToUtf8(wanted);
        EXPECT_EQ(language.isSupported, isSupported) << ToUtf8(wanted);
    }
    EXPECT_TRUE(FindSupportedLanguage(folder / u"missing.xml", u"7").isSupported);
}
