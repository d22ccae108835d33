#pragma once

#include "runtime/Logger.h"

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

/// Holds one entry of the log. It can be written in three formats, each of which ends with a line break.
struct LogEntry
{
    std::chrono::system_clock::time_point time;
    std::int32_t thread = 0;
    LogKind kind = LogKind::Default;
    LogLevel level = LogLevel::Error;
    std::u16string_view logger;
    std::u16string_view location;
    std::u16string_view message;
    std::u16string_view details;
};

/// Writes the separator after each field. Quotes and separators inside a text are not escaped.
std::u16string FormatTextEntry(const LogEntry& entry, std::u16string_view separator);
std::u16string FormatXmlEntry(const LogEntry& entry);
std::u16string FormatLog4NetEntry(const LogEntry& entry);
