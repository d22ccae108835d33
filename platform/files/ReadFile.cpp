#include "platform/files/ReadFile.h"

#include <fstream>
#include <sstream>

std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::ostringstream bytes;
    bytes << file.rdbuf();
    if (!file.is_open() || bytes.bad())
        return std::nullopt;
    return std::move(bytes).str();
}
