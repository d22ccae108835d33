#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// Paths are native. Settings may have names with backslashes. `NativePath` translates them where a file is opened.

/// Returns the text of a native path.
std::u16string PathText(const std::filesystem::path& path);

/// Returns whether the path begins with a "/" or has a drive letter.
bool IsAbsolutePath(std::u16string_view path);

/// An empty folder stands for the current one.
std::u16string CombinePath(std::u16string_view folder, std::u16string_view fileName);

/// Joins the names of a channel path with one "/", even when the first is empty.
std::u16string JoinWithSlash(std::u16string_view first, std::u16string_view second);

/// Returns the program or library that contains this address. Pass the address of any of its functions or variables.
std::filesystem::path GetModulePath(const void* address);
/// Returns the folder of that program or library, with a separator at the end.
std::u16string GetModuleDirectory(const void* address);
/// Returns the file name of that program or library without the last extension.
std::u16string GetModuleBaseName(const void* address);

/// Returns true for folders, too.
bool FileExists(std::u16string_view path);
