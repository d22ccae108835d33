#include "runtime/LogFileRing.h"

#include <string>
#include <system_error>

namespace {

/// A file whose size can't be read counts as empty. If something is wrong with it, opening it will fail.
std::uintmax_t ProbeFileSize(const std::filesystem::path& path)
{
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    return error ? 0 : size;
}

std::string WithWindowsLineEnds(std::string_view text)
{
    std::string result;
    result.reserve(text.size() + 16);
    for (const char character : text) {
        if (character == '\n')
            result += '\r';
        result += character;
    }
    return result;
}

} // namespace

bool LogFileRing::Open(const std::filesystem::path& firstFile, std::uint32_t fileCount, std::uint32_t maximumFileSize,
                       bool truncate)
{
    m_firstFile = firstFile;
    m_fileCount = fileCount;
    m_maximumFileSize = maximumFileSize;
    m_position = truncate ? 0 : SelectStartFile();
    return OpenFile(truncate);
}

bool LogFileRing::WriteToFile(std::string_view entry)
{
    if (!m_file.is_open())
        return false;
    if (IsFull() && !RotateFile())
        return false;

    const std::string text = WithWindowsLineEnds(entry);
    m_file.write(text.data(), static_cast<std::streamsize>(text.size()));
    const bool isWritten = m_file.good();
    m_file.clear(); // A full disk may have room again for the next entry.
    return isWritten;
}

std::filesystem::path LogFileRing::MakeFileName(std::uint32_t position) const
{
    if (position == 0)
        return m_firstFile;
    std::filesystem::path name = m_firstFile.stem();
    name += "_";
    name += std::to_string(position);
    name += m_firstFile.extension();
    return m_firstFile.parent_path() / name;
}

std::uint32_t LogFileRing::SelectStartFile() const
{
    if (m_maximumFileSize == 0)
        return 0;
    for (std::uint32_t position = 0; position < m_fileCount; ++position) {
        if (ProbeFileSize(MakeFileName(position)) < m_maximumFileSize)
            return position;
    }
    return 0;
}

bool LogFileRing::OpenFile(bool truncate)
{
    const std::filesystem::path path = MakeFileName(m_position);
    if (truncate)
        std::ofstream(path, std::ios::trunc);

    // Without a buffer, an entry reaches the file at once and in one piece, even when two processes share the file.
    m_file = std::ofstream();
    m_file.rdbuf()->pubsetbuf(nullptr, 0);
    m_file.open(path, std::ios::binary | std::ios::app);
    return m_file.is_open();
}

bool LogFileRing::RotateFile()
{
    if (m_fileCount == 0)
        return false;
    m_position = (m_position + 1) % m_fileCount;
    return OpenFile(true);
}

bool LogFileRing::IsFull()
{
    if (m_maximumFileSize == 0)
        return false;
    m_file.seekp(0, std::ios::end);
    return m_file.tellp() > std::streamoff(m_maximumFileSize);
}
