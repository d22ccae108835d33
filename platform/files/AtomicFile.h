#pragma once

#include <filesystem>
#include <string_view>

/// Writes a file as a whole. Readers find either the old content or the new one, even after a crash. Throws a
/// `std::filesystem::filesystem_error` when it fails; the old content stays then.
void WriteFileAtomically(const std::filesystem::path& path, std::string_view content);
