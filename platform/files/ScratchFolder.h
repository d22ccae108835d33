#pragma once

#include <filesystem>

/// A new folder for temporary files, gone with all that is in it at the end of the object.
class ScratchFolder
{
public:
    /// Throws a `std::filesystem::filesystem_error` when there can be none.
    ScratchFolder();
    ~ScratchFolder();
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    const std::filesystem::path& Path() const { return m_path; }

private:
    std::filesystem::path m_path;
};
