/*
 * Formats one fixed entry as plain text, as XML and as log4net XML, and compares the whole output.
 * The fixture sets a time zone two hours from UTC, so that local and universal time can't be
 * mistaken for each other.
 */
#include "platform/text/Utf8.h"
#include "runtime/LogEntry.h"

#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>

namespace {

class LogEntryFormatTests : public testing::Test
{
protected:
    void SetUp() override
    {
        // POSIX counts the offset westwards, hence the minus for a zone in the east. tzset makes
        // the C library take over the changed variable.
        setenv("TZ", "UTC-2", 1); // two hours ahead
        tzset();
    }
    void TearDown() override
    {
        // The variable belongs to the whole process and would otherwise shift the times of later
        // tests.
        unsetenv("TZ");
        tzset();
    }

    // The values are picked for their edges: a leap day, 7 milliseconds that need leading zeros,
    // characters with a meaning in XML, a line break and a control character.
    const LogEntry m_entry{
        .time = std::chrono::sys_days(std::chrono::year(2024) / 2 / 29) + std::chrono::hours(5) +
                std::chrono::milliseconds(7),
        .thread = 42,
        .kind = LogKind::Communication,
        .level = LogLevel::Warning,
        .logger = u"DTM1",
        .location = u"CValve::Open (Valve:3)",
        .message = u"a < \"b\" & c",
        .details = u"line 1\nline 2\x01",
    };
};

} // namespace

TEST_F(LogEntryFormatTests, Text)
{
    // Plain text escapes nothing: quotes, line break and control character come out as they went
    // in. 05:00 UTC appears as 07:00 local time.
    EXPECT_EQ(ToUtf8(FormatTextEntry(m_entry, u";")),
              "2024-02-29 07:00:00,007;[TID=42];2;\"DTM1.Communication\";\"CValve::Open (Valve:3)\";"
              "\"a < \"b\" & c\";\"line 1\nline 2\x01\";\n");

    LogEntry unnamed = m_entry;
    // Without a logger name the kind stands alone, with no dot in front.
    unnamed.logger = {};
    unnamed.kind = LogKind::Default;
    EXPECT_NE(FormatTextEntry(unnamed, u"|").find(u"|2|\"Default\"|"), std::u16string::npos);
}

TEST_F(LogEntryFormatTests, Xml)
{
    // XML 1.0 can't hold the character 1 even when escaped, so U+FFFD takes its place.
    EXPECT_EQ(ToUtf8(FormatXmlEntry(m_entry)), "<LogEntry>\n"
                                               "\t<TimeStamp>2024-02-29 07:00:00.007</TimeStamp>\n"
                                               "\t<Thread>42</Thread>\n"
                                               "\t<Level>2</Level>\n"
                                               "\t<Logger>DTM1.Communication</Logger>\n"
                                               "\t<Class>CValve::Open (Valve:3)</Class>\n"
                                               "\t<Message>a &lt; \"b\" &amp; c</Message>\n"
                                               "\t<Details>line 1\nline 2\uFFFD</Details>\n"
                                               "</LogEntry>\n");
}

TEST_F(LogEntryFormatTests, Log4NetInUniversalTime)
{
    // Here the details are an attribute, where a parser would turn a raw line break into a space;
    // &#10; preserves it.
    EXPECT_EQ(ToUtf8(FormatLog4NetEntry(m_entry)),
              "<log4net:event logger=\"DTM1.Communication\" timestamp=\"2024-02-29T05:00:00.007+00:00\" level=\"2\" "
              "thread=\"42\">\n"
              "\t<log4net:message>a &lt; \"b\" &amp; c</log4net:message>\n"
              "\t<log4net:properties>\n"
              "\t\t<log4net:data name=\"Details\" value=\"line 1&#10;line 2\uFFFD\"/>\n"
              "\t</log4net:properties>\n"
              "\t<log4net:locationInfo class=\"CValve::Open (Valve:3)\" method=\"\" file=\"\" line=\"\"/>\n"
              "</log4net:event>\n");
}
