#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// Returns the whole content of a file, or nothing when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);
