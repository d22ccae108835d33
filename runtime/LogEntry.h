#pragma once

#include "runtime/Logger.h"

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

/// One entry of the log, and the three forms in which it is written. Each ends with a line break.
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

/// Fields with the separator behind each. Quotes and separators inside a text stay as they are.
std::u16string FormatTextEntry(const LogEntry& entry, std::u16string_view separator);
std::u16string FormatXmlEntry(const LogEntry& entry);
std::u16string FormatLog4NetEntry(const LogEntry& entry);
