#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// Paths are native. Names from settings may be written with backslashes: `NativePath` translates them where a file is
// opened, and nothing else needs to care.

/// The text of a native path.
std::u16string PathText(const std::filesystem::path& path);

/// A path with a "/" in front or a drive letter stands for itself; others belong to some folder.
bool IsAbsolutePath(std::u16string_view path);

/// An empty folder means the current one.
std::u16string CombinePath(std::u16string_view folder, std::u16string_view fileName);

/// Joins the names of a channel path: there is always one "/" between them, also after an empty one.
std::u16string JoinWithSlash(std::u16string_view first, std::u16string_view second);

/// The program or library that holds this address, that of any function or variable in it.
std::filesystem::path GetModulePath(const void* address);
/// Its folder, with a separator at the end.
std::u16string GetModuleDirectory(const void* address);
/// Its file name without the last extension.
std::u16string GetModuleBaseName(const void* address);

/// True for folders, too.
bool FileExists(std::u16string_view path);
