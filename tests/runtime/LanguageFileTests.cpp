/*
 * Checks the English texts for gaps from two sides: a script run through the shell reports missing
 * keys, and a loop asks the installed texts for a text for each error code.
 */
#include "runtime/ErrorCode.h"
#include "tests/runtime/InstalledTexts.h"

#include <array>
#include <cstdio>
#include <gtest/gtest.h>
#include <string>

TEST(LanguageFileTests, HasATextForEveryKeyThatCodeNames)
{
    std::FILE* const script = popen("'" LANGUAGE_SCRIPT "' missing 2>&1", "r");
    ASSERT_TRUE(script);
    std::string output;
    std::array<char, 4096> buffer;
    while (std::fgets(buffer.data(), buffer.size(), script))
        output += buffer.data();
    // pclose waits for the script and returns its status; anything but zero fails and shows the
    // output, which includes stderr.
    EXPECT_EQ(pclose(script), 0) << "These keys have no text in data/NLS/texts:\n" << output;
}

TEST(LanguageFileTests, HasATextForEveryErrorCode)
{
    for (auto code = static_cast<int>(ErrorCode::NotSpecified); code <= static_cast<int>(ErrorCode::NoPermission);
         ++code) {
        const Text key = InstalledTexts().GetErrorTextKey(static_cast<ErrorCode>(code));
        EXPECT_TRUE(InstalledTexts().HasText(key)) << ToUtf8(key);
    }
}
