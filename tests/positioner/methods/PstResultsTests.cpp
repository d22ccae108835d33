#include "positioner/methods/PstResults.h"

#include <gtest/gtest.h>

TEST(PstResultsTests, TellTheOutcome)
{
    constexpr std::pair<std::uint16_t, std::u16string_view> cases[] = {
        {0x0001, u"1(Passed)"},       {0x0006, u"6(Abnormal Shutdown)"},
        {0x0101, u"256(Stop by AI)"}, {0x0200, u"512(Stop by DI)"},
        {0x0000, u"Undefined"},       {0x0007, u"Undefined"},
        {0x0307, u"Undefined"},
    };
    for (const auto& [code, text] : cases)
        EXPECT_EQ(GetPstResultText(code), text) << code;
}

TEST(PstResultsTests, TellSecondsWithoutMinutes)
{
    constexpr std::pair<std::uint32_t, std::u16string_view> cases[] = {
        {0, u"0s"}, {59, u"59s"}, {3'725, u"1h 125s"}, {90'061, u"1d 1h 61s"}, {86'400, u"1d 0h 0s"},
    };
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(FormatSeconds(seconds), text) << seconds;
}
