#pragma once

#include <filesystem>
#include <string_view>

/// Writes a file as a whole. Readers find either the old content or the new one, even after a crash. Throws a
/// `std::filesystem::filesystem_error` when it fails; the old content stays then.
void WriteFileAtomically(const std::filesystem::path& path, std::string_view content);

/// Writes a file that doesn't exist yet. If the name is taken, the new file has a number: "name (2).pdf". Returns its
/// path. Several threads and programs may do this at once. Throws a `std::filesystem::filesystem_error` when it fails.
std::filesystem::path WriteNewFile(const std::filesystem::path& path, std::string_view content);
