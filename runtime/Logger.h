#pragma once

#include "runtime/SourceLocation.h"

#include <cstdint>
#include <string_view>

/// Lower levels are more severe.
enum class LogLevel : std::int32_t
{
    Error = 1,
    Warning = 2,
    Info = 3,
    Trace = 4,
    LibraryTrace = 5,
};

enum class LogKind : std::int32_t
{
    Default = 0,
    /// Such entries are written whatever the thresholds are.
    Direct = 1,
    Communication = 2,
};

enum class LogFormat : std::int32_t
{
    Csv = 1,
    Xml = 2,
};

/// Writes the log of the core. Entries are dropped until the log is configured. No operation throws.
class CLogger
{
public:
    virtual ~CLogger() = default;

    /// Returns whether an entry of this level and kind would be written. Ask before you build a costly text.
    virtual bool IsWritten(LogLevel level, LogKind kind = LogKind::Default) const noexcept = 0;

    virtual bool Trace(std::u16string_view message) noexcept = 0;
    virtual bool WriteEntry(LogKind kind, LogLevel level, std::u16string_view logger, std::u16string_view location,
                            std::u16string_view message, std::u16string_view details) noexcept = 0;

    /// The first successful configuration counts; later ones change nothing. Returns whether the log is on.
    virtual bool Configure(std::u16string_view xml) noexcept = 0;

    bool Log(LogLevel level, std::u16string_view logger, std::u16string_view location, std::u16string_view message,
             std::u16string_view details = {}) noexcept
    {
        return WriteEntry(LogKind::Default, level, logger, location, message, details);
    }

    /// Costs only two comparisons when the level is not written.
    bool Log(LogLevel level, std::u16string_view logger, const SourceLocation& location, std::u16string_view message,
             std::u16string_view details = {}) noexcept
    {
        return IsWritten(level) && Log(level, logger, std::u16string_view(location.ToString()), message, details);
    }
};

CLogger& GetLogger();
