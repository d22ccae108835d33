#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string_view>

/// Writes to log files in turn: "dtm.log", "dtm_1.log", "dtm_2.log" and again "dtm.log".
///
/// When a file has reached the size limit, the next one is emptied and used. The limit is checked before an entry is
/// written, so a file can pass it by one entry. Other processes may read and write the files meanwhile.
class LogFileRing
{
public:
    /// Continues with the first file below the limit, or empties the first one. A limit of 0 means that there is none.
    bool Open(const std::filesystem::path& firstFile, std::uint32_t fileCount, std::uint32_t maximumFileSize,
              bool truncate);

    /// Returns whether the entry was written.
    bool WriteToFile(std::string_view entry);

private:
    std::filesystem::path MakeFileName(std::uint32_t position) const;
    std::uint32_t SelectStartFile() const;
    bool OpenFile(bool truncate);
    bool RotateFile();
    bool IsFull();

    std::filesystem::path m_firstFile;
    std::uint32_t m_fileCount = 1;
    std::uint32_t m_maximumFileSize = 0;
    std::uint32_t m_position = 0;
    std::ofstream m_file;
};
