#pragma once

#include "runtime/Logger.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// How the log is written. These are the defaults for attributes that are missing or invalid.
struct LogConfiguration
{
    /// The first file of the ring. Without one, entries go to the diagnostic output.
    std::optional<std::u16string> outFile = std::nullopt;
    bool truncate = false;
    /// 0 means that there is no limit.
    std::uint32_t maximumFileSize = 0;
    std::uint32_t fileCount = 1;

    LogLevel level = LogLevel::Warning;
    LogLevel communicationLevel = LogLevel::Warning;
    LogFormat format = LogFormat::Csv;
    std::u16string separator = u";";
    bool isLog4Net = false;
};

/// Reads a document with the element `Configuration`. Throws when it doesn't load.
LogConfiguration ReadLogConfiguration(std::u16string_view xml);
