#pragma once

#include <filesystem>
#include <string_view>

/// Translates a path from a settings or data file, where backslashes separate folders and letter case doesn't matter.
/// Parts that don't exist stay as written, so that a file can be created.
std::filesystem::path NativePath(std::u16string_view path);
