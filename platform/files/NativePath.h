#pragma once

#include <filesystem>
#include <string_view>

/// The path that opens what a settings or data file names: those files write backslashes, and don't mind letter case.
/// Parts that don't exist stay as they are written, so that a file can be created.
std::filesystem::path NativePath(std::u16string_view path);
