#pragma once

#include "runtime/Logger.h"

#include <atomic>

/// Writes the log to a ring of files.
class CRingLogger final : public CLogger
{
public:
    bool IsWritten(LogLevel level, LogKind kind = LogKind::Default) const noexcept override;
    bool Trace(std::u16string_view message) noexcept override;
    bool WriteEntry(LogKind kind, LogLevel level, std::u16string_view logger, std::u16string_view location,
                    std::u16string_view message, std::u16string_view details) noexcept override;
    bool Configure(std::u16string_view xml) noexcept override;

private:
    std::atomic<bool> m_isEnabled = false;
    std::atomic<LogLevel> m_level = LogLevel::Warning;
    std::atomic<LogLevel> m_communicationLevel = LogLevel::Warning;
};
