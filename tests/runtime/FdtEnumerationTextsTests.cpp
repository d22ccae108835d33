#include "runtime/FdtEnumerationTexts.h"

#include <gtest/gtest.h>

TEST(FdtEnumerationTextsTests, AnswersForValuesOutsideTheirEnumeration)
{
    EXPECT_EQ(CommunicationErrorToString(Fdt::CommunicationError(12)), u"");
    EXPECT_EQ(MessageTypeToString(Fdt::MessageType(7)), u"messageInformation");
    EXPECT_EQ(MessageButtonsToString(Fdt::MessageButtons(9)), u"buttonsOk");
    EXPECT_EQ(ButtonToString(Fdt::DefaultButton(7)), u"");
    EXPECT_EQ(OperationPhaseToString(Fdt::OperationPhase(5)), u"notSupported");
    EXPECT_EQ(UserLevelToString(Fdt::UserLevel(4)), u"observer");
    EXPECT_EQ(DataSetStateToString(Fdt::DataSetState(4)), u"default");
    EXPECT_EQ(FdtVersionToString(Fdt::Version(2)), u"Fdt 1.2");
    EXPECT_EQ(LogKindToString(LogKind(3)), u"Default");
}

TEST(FdtEnumerationTextsTests, ReadsWhatItWrites)
{
    for (int i = 0; i <= 4; ++i)
        EXPECT_EQ(StringToOperationPhase(OperationPhaseToString(Fdt::OperationPhase(i))), Fdt::OperationPhase(i));
    for (int i = 0; i <= 3; ++i) {
        EXPECT_EQ(StringToUserLevel(UserLevelToString(Fdt::UserLevel(i))), Fdt::UserLevel(i));
        EXPECT_EQ(StringToDataSetState(DataSetStateToString(Fdt::DataSetState(i))), Fdt::DataSetState(i));
    }
    for (int i = 0; i <= 6; ++i)
        EXPECT_EQ(StringToButton(ButtonToString(Fdt::DefaultButton(i))), Fdt::PressedButton(i + 1));
}

TEST(FdtEnumerationTextsTests, MindsLetterCase)
{
    EXPECT_EQ(StringToUserLevel(u"Operator"), Fdt::UserLevel::Observer);
    EXPECT_EQ(StringToLogLevel(u"LOG_LEVEL_INFO"), LogLevel::Info);
    EXPECT_EQ(StringToLogLevel(u"log_level_info"), LogLevel::Error);
    EXPECT_EQ(StringToLogFormat(u"LOG_FORMAT_XML"), LogFormat::Xml);
    EXPECT_EQ(StringToLogFormat(u""), LogFormat::Csv);
    EXPECT_FALSE(IsLog4NetFormat(u"log4net"));
}
