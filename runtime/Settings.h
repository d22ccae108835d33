#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

/// Tells where and how much is logged. Nothing is logged with an empty file name or the level "0".
struct LogSettings
{
    std::u16string level = {};
    std::u16string fileName = {};
    /// This folder is below the user's data folder.
    std::u16string folder = u"ZV Q50\\DTMlogging";
    std::u16string truncate = {};
    std::u16string maximumSize = {};
    std::u16string fileCount = {};
};

struct Settings
{
    LogSettings log = {};
    /// User interfaces read the values that they show at this interval.
    std::chrono::duration<std::uint32_t, std::milli> cyclicTimeInterval{10000};
    /// The device restores its factory settings only when it is told this number.
    std::uint16_t factoryDefaultGuard = 0;
};

/// Settings that are missing or can't be read keep their defaults.
Settings ReadSettings(std::u16string_view file);

/// If this fails, the log stays as it was.
void InitializeLogging(const LogSettings& settings);
