#pragma once

#include <filesystem>

/// Creates a folder for temporary files, and deletes it with its content when the object is destroyed.
class ScratchFolder
{
public:
    /// Throws a `std::filesystem::filesystem_error` when the folder can't be created.
    ScratchFolder();
    ~ScratchFolder();
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    const std::filesystem::path& Path() const { return m_path; }

private:
    std::filesystem::path m_path;
};
