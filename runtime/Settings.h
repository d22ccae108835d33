#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

/// Where and how much is logged. With an empty file name or the level "0", nothing is.
struct LogSettings
{
    std::u16string level = {};
    std::u16string fileName = {};
    /// In the user's data folder.
    std::u16string folder = u"ZV Q50\\DTMlogging";
    std::u16string truncate = {};
    std::u16string maximumSize = {};
    std::u16string fileCount = {};
};

struct Settings
{
    LogSettings log = {};
    /// How often user interfaces read the values that they show.
    std::chrono::duration<std::uint32_t, std::milli> cyclicTimeInterval{10000};
    /// The device restores its factory settings only when it is told this number.
    std::uint16_t factoryDefaultGuard = 0;
};

/// Settings that are missing or can't be read keep their defaults.
Settings ReadSettings(std::u16string_view file);

/// If this fails, the log stays as it was.
void InitializeLogging(const LogSettings& settings);
