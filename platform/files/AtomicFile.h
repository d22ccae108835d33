#pragma once

#include <filesystem>
#include <string_view>

/// Writes a file as a whole: whoever reads it, even after a crash, finds the old content or the new one.
/// Throws a `std::filesystem::filesystem_error`, and the old content stays.
void WriteFileAtomically(const std::filesystem::path& path, std::string_view content);
