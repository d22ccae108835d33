#include "platform/files/ReadFile.h"

#include <fstream>

std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::string bytes;
    for (char part[0x10000]; file;) {
        file.read(part, sizeof(part));
        bytes.append(part, static_cast<std::size_t>(file.gcount()));
    }
    if (!file.eof())
        return std::nullopt;
    return bytes;
}
