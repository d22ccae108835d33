/*
 * Follows CRingLogger from its silent state through configuration to output, either in a file or
 * through the callback for diagnostics. Nothing is logged until one Configure succeeds, and that
 * one stays in force. The fixture supplies the folder for the file and collects what the callback
 * receives.
 */
#include "platform/text/Format.h"
#include "runtime/RingLogger.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <string>

namespace {

class RingLoggerTests : public testing::Test
{
protected:
    bool Configure(std::u16string_view attributes)
    {
        return m_logger.Configure(Format(u"<Configuration outFile='%s' %s/>", m_folder / u"dtm.log", attributes));
    }

    // The logger comes last because its callback writes to m_diagnostics, and because it must be
    // destroyed before the folder that holds its file.
    const TemporaryFolder m_folder;
    std::string m_diagnostics;
    CRingLogger m_logger{[this](std::string_view entry) { m_diagnostics += entry; }};
};

} // namespace

TEST_F(RingLoggerTests, IsOffUntilItIsConfigured)
{
    EXPECT_FALSE(m_logger.Log(LogLevel::Error, u"", u"", u"lost"));
    EXPECT_FALSE(m_logger.Configure(u"<Configuration"));
    // An empty file name is refused, whereas leaving outFile out selects the diagnostic output.
    EXPECT_FALSE(m_logger.Configure(u"<Configuration outFile=''/>"));
    EXPECT_FALSE(m_logger.Configure(u"<Configuration outFile='/no/such/folder/dtm.log'/>"));
    EXPECT_FALSE(m_logger.Log(LogLevel::Error, u"", u"", u"lost"));
    EXPECT_EQ(m_diagnostics, "");

    // Still works, since the refused attempts before it don't count as a configuration.
    EXPECT_TRUE(Configure(u""));
    // Returns true although it changes nothing.
    EXPECT_TRUE(m_logger.Configure(u"<Configuration logLevel='5'/>"));
    EXPECT_FALSE(m_logger.IsWritten(LogLevel::LibraryTrace)) << "only the first configuration counts";
}

TEST_F(RingLoggerTests, WritesWhatTheThresholdOfItsKindLetsThrough)
{
    // Each kind has its own threshold: Trace passes for communication at 4, while Info is already
    // too much for the default kind at 2.
    ASSERT_TRUE(Configure(u"logLevel='2' logLevelCommunication='4'"));
    EXPECT_TRUE(m_logger.Log(LogLevel::Warning, u"", u"", u"warning"));
    EXPECT_FALSE(m_logger.Log(LogLevel::Info, u"", u"", u"info"));
    EXPECT_TRUE(m_logger.WriteEntry(LogKind::Communication, LogLevel::Trace, u"", u"", u"request", u""));
    EXPECT_FALSE(m_logger.WriteEntry(LogKind::Communication, LogLevel::LibraryTrace, u"", u"", u"bytes", u""));
    // Trace writes straight to the log: the threshold of 2 would have stopped an entry of level
    // Trace.
    EXPECT_TRUE(m_logger.Trace(u"direct"));

    const std::string log = m_folder.Read("dtm.log");
    EXPECT_NE(log.find("\"OS Name:                  "), std::string::npos);
    EXPECT_NE(log.find("\"<Configuration outFile="), std::string::npos) << "the log tells how it is configured";
    // A line in the file ends with \r\n, though FormatTextEntry gives \n alone.
    EXPECT_NE(log.find("\"warning\";\"\";\r\n"), std::string::npos);
    EXPECT_NE(log.find("\"request\""), std::string::npos);
    EXPECT_NE(log.find("\"direct\""), std::string::npos);
    EXPECT_EQ(log.find("\"info\""), std::string::npos);
    EXPECT_EQ(log.find("\"bytes\""), std::string::npos);
}

TEST_F(RingLoggerTests, WritesToTheDiagnosticOutputWithoutAFile)
{
    ASSERT_TRUE(m_logger.Configure(u"<Configuration/>"));
    EXPECT_TRUE(m_logger.Log(LogLevel::Error, u"", u"", u"message"));
    EXPECT_NE(m_diagnostics.find("\"message\""), std::string::npos);
}
