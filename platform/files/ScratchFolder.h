#pragma once

#include <filesystem>

/// A new folder for temporary files. It is deleted with its content when the object is destroyed.
class ScratchFolder
{
public:
    /// Throws a `std::filesystem::filesystem_error` when it can't be created.
    ScratchFolder();
    ~ScratchFolder();
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    const std::filesystem::path& Path() const { return m_path; }

private:
    std::filesystem::path m_path;
};
