/*
 * Formats log entries as UTF-8 text and writes them to a ring of files, or passes them to a
 * callback when the files don't take them. Nothing is logged until Configure has parsed the XML,
 * opened the files, written a header and set the flag that IsWritten tests. From then on an entry
 * goes through the level check in WriteEntry, waits for the lock and is formatted and written by
 * Write. WriteEntry and Configure turn exceptions into false.
 */
#include "runtime/RingLogger.h"

#include "platform/files/NativePath.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Clock.h"
#include "runtime/FileVersionReader.h"
#include "runtime/LogEntry.h"
#include "runtime/WinOSInfo.h"

#include <cstdio>
#include <filesystem>
#include <system_error>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {

void WriteToStandardError(std::string_view entry)
{
    std::fwrite(entry.data(), 1, entry.size(), stderr);
}

std::u16string FormatEntry(const LogEntry& entry, const LogConfiguration& configuration)
{
    if (configuration.format == LogFormat::Csv)
        return FormatTextEntry(entry, configuration.separator);
    return configuration.isLog4Net ? FormatLog4NetEntry(entry) : FormatXmlEntry(entry);
}

/// Returns the first lines of a log: the operating system and, if known, the version of the program that has loaded the
/// library.
std::vector<std::u16string> DescribeSurroundings()
{
    const CWinOSInfo system;
    std::vector<std::u16string> lines = {
        u"OS Name:                  " + system.GetOSName(),
        u"OS Version:               " + system.GetOSVersion(),
    };

    // This overload returns an empty path on failure instead of throwing. The result of Open alone
    // decides whether the program is described.
    std::error_code error;
    CFileVersionReader program;
    if (program.Open(std::filesystem::read_symlink("/proc/self/exe", error))) {
        lines.push_back(u"FrameApplication:         " + program.GetProductName());
        lines.push_back(u"FrameApplication Version: " + program.GetProductVersion());
    }
    return lines;
}

} // namespace

CRingLogger::CRingLogger() : CRingLogger(WriteToStandardError) {}

CRingLogger::CRingLogger(Output diagnosticOutput) : m_diagnosticOutput(std::move(diagnosticOutput)) {}

bool CRingLogger::IsWritten(LogLevel level, LogKind kind) const noexcept
{
    // The acquire pairs with the release in Configure: a thread that sees true also sees the
    // complete m_configuration, which is read below without the lock.
    if (!m_isEnabled.load(std::memory_order_acquire))
        return false;
    switch (kind) {
    // Direct entries ignore the configured levels and are measured against a fixed one.
    case LogKind::Direct:
        return level <= LogLevel::LibraryTrace;
    case LogKind::Communication:
        return level <= m_configuration.communicationLevel;
    default:
        return level <= m_configuration.level;
    }
}

bool CRingLogger::Trace(std::u16string_view message) noexcept
{
    return WriteEntry(LogKind::Direct, LogLevel::Info, {}, {}, message, {});
}

bool CRingLogger::WriteEntry(LogKind kind, LogLevel level, std::u16string_view logger, std::u16string_view location,
                             std::u16string_view message, std::u16string_view details) noexcept
try {
    if (!IsWritten(level, kind))
        return false;
    const std::lock_guard lock(m_lock);
    Write(kind, level, logger, location, message, details);
    return true;
} catch (...) {
    return false; // Reporting an error must not cause another one.
}

bool CRingLogger::Configure(std::u16string_view xml) noexcept
try {
    if (m_isEnabled)
        return true;

    // This must run without the lock, as the XML loader may write to the log.
    LogConfiguration configuration = ReadLogConfiguration(xml);
    std::vector<std::u16string> header = DescribeSurroundings();
    header.emplace_back(xml);

    // Two threads may both have passed the first check, so the flag is tested again under the
    // lock. The later one returns true and drops its own configuration.
    const std::lock_guard lock(m_lock);
    if (m_isEnabled)
        return true;
    // When the files can't be opened, the log stays disabled and a later call can try again. A
    // configuration without outFile skips this step and still enables the log.
    if (configuration.outFile && !m_files.Open(NativePath(*configuration.outFile), configuration.fileCount,
                                               configuration.maximumFileSize, configuration.truncate))
        return false;
    m_configuration = std::move(configuration);
    // Write is called directly, as IsWritten still returns false here and WriteEntry would take
    // the same lock again.
    for (const auto& line : header)
        Write(LogKind::Direct, LogLevel::Info, {}, {}, line, {});
    m_isEnabled.store(true, std::memory_order_release);
    return true;
} catch (...) {
    return false;
}

// The caller must hold m_lock, and must be the thread that reports the entry, because gettid is
// called here.
void CRingLogger::Write(LogKind kind, LogLevel level, std::u16string_view logger, std::u16string_view location,
                        std::u16string_view message, std::u16string_view details)
{
    const LogEntry entry{GetClock().CurrentTime(), gettid(), kind, level, logger, location, message, details};
    const std::string text = ToUtf8(FormatEntry(entry, m_configuration));
    if (!m_files.WriteToFile(text))
        m_diagnosticOutput(text);
}
