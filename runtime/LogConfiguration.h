#pragma once

#include "runtime/Logger.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Tells how the log is written. Attributes that are missing or invalid get these defaults.
struct LogConfiguration
{
    /// This is the first file of the ring. Without one, entries go to the diagnostic output.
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

/// Reads a document with the element `Configuration`. Throws when the document can't be loaded.
LogConfiguration ReadLogConfiguration(std::u16string_view xml);
