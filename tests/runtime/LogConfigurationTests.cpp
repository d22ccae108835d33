/*
 * Feeds small XML texts to ReadLogConfiguration and compares the result with a LogConfiguration in
 * which just the expected differences from the defaults are set. Fields makes both sides
 * comparable and printable.
 */
#include "platform/text/Utf8.h"
#include "runtime/LogConfiguration.h"

#include <gtest/gtest.h>
#include <ostream>
#include <tuple>

namespace {

auto Fields(const LogConfiguration& configuration)
{
    // "none" keeps a missing outFile apart from an empty one, which is a value of its own. A new
    // field must be added here, or no case will notice it.
    return std::tuple(ToUtf8(configuration.outFile.value_or(u"none")), configuration.truncate,
                      configuration.maximumFileSize, configuration.fileCount, static_cast<int>(configuration.level),
                      static_cast<int>(configuration.communicationLevel), configuration.format == LogFormat::Xml,
                      ToUtf8(configuration.separator), configuration.isLog4Net);
}

} // namespace

TEST(LogConfigurationTests, ReadsEachAttribute)
{
    struct Case
    {
        const char16_t* xml;
        LogConfiguration expected;
    };
    // Numbers that are negative, not wholly digits or too large keep the default: 4294967296 is
    // one more than 32 bits hold. A file count of 0 is taken as it is. An enclosing element may
    // supply truncate and maxSizeInBytes, but not logLevel or outFile. Levels that are unknown,
    // empty or out of range become Error. With the XML format, "LOG4NET" or "1" in the details
    // selects log4net and other details are ignored; with format 3 the same word is merely the
    // separator.
    const Case cases[] = {
        {u"<Configuration/>", {}},
        {u"<Configuration outFile='C:\\Logs\\dtm.log' truncate='1' maxSizeInBytes='1000' numberOfMaxLogFiles='3'/>",
         {.outFile = u"C:\\Logs\\dtm.log", .truncate = true, .maximumFileSize = 1000, .fileCount = 3}},
        {u"<Configuration outFile=''/>", {.outFile = u""}},
        {u"<Configuration truncate='true' maxSizeInBytes='-5' numberOfMaxLogFiles='n'/>", {}},
        {u"<Configuration maxSizeInBytes='4294967296' numberOfMaxLogFiles='0'/>", {.fileCount = 0}},
        {u"<Configuration maxSizeInBytes='10 kB'/>", {}},
        {u"<r truncate='1' maxSizeInBytes='9'><Configuration/></r>", {.truncate = true, .maximumFileSize = 9}},
        {u"<r logLevel='5' outFile='x'><Configuration/></r>", {}},
        {u"<Configuration logLevel='LOG_LEVEL_TRACE' logLevelCommunication='4'/>",
         {.level = LogLevel::Trace, .communicationLevel = LogLevel::Trace}},
        {u"<Configuration logLevel='7' logLevelCommunication=''/>",
         {.level = LogLevel::Error, .communicationLevel = LogLevel::Error}},
        {u"<Configuration logLevel='0' logLevelCommunication='trace'/>",
         {.level = LogLevel::Error, .communicationLevel = LogLevel::Error}},
        {u"<Configuration logFormat='LOG_FORMAT_XML'/>", {.format = LogFormat::Xml}},
        {u"<Configuration logFormat='2' logFormatDetails='LOG4NET'/>", {.format = LogFormat::Xml, .isLog4Net = true}},
        {u"<Configuration logFormat='2' logFormatDetails='1'/>", {.format = LogFormat::Xml, .isLog4Net = true}},
        {u"<Configuration logFormat='2' logFormatDetails='|'/>", {.format = LogFormat::Xml}},
        {u"<Configuration logFormat='3' logFormatDetails='LOG4NET'/>", {.separator = u"LOG4NET"}},
        {u"<Configuration logFormatDetails=''/>", {.separator = u""}},
    };
    for (const auto& [xml, expected] : cases)
        EXPECT_EQ(Fields(ReadLogConfiguration(xml)), Fields(expected)) << ToUtf8(xml);
}
