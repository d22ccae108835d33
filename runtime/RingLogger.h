#pragma once

#include "runtime/LogConfiguration.h"
#include "runtime/LogFileRing.h"
#include "runtime/Logger.h"

#include <atomic>
#include <functional>
#include <mutex>

/// Writes the log to a ring of files, or to the diagnostic output when there is no file to write to.
class CRingLogger final : public CLogger
{
public:
    using Output = std::function<void(std::string_view entry)>;

    /// Uses the standard error stream as diagnostic output.
    CRingLogger();
    /// `diagnosticOutput` is called under the log's lock, so it must not write to the log.
    explicit CRingLogger(Output diagnosticOutput);

    bool IsWritten(LogLevel level, LogKind kind = LogKind::Default) const noexcept override;
    bool Trace(std::u16string_view message) noexcept override;
    bool WriteEntry(LogKind kind, LogLevel level, std::u16string_view logger, std::u16string_view location,
                    std::u16string_view message, std::u16string_view details) noexcept override;
    bool Configure(std::u16string_view xml) noexcept override;

private:
    void Write(LogKind kind, LogLevel level, std::u16string_view logger, std::u16string_view location,
               std::u16string_view message, std::u16string_view details);

    const Output m_diagnosticOutput;

    // The configuration is written before the log is enabled and never changes afterwards, so it is read without lock.
    std::atomic<bool> m_isEnabled = false;
    LogConfiguration m_configuration;

    std::mutex m_lock;
    LogFileRing m_files;
};
