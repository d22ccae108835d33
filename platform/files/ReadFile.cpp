#include "platform/files/ReadFile.h"

#include <fstream>
#include <sstream>

std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::ostringstream bytes;
    bytes << file.rdbuf();
    // A failed read ends the copy like the end of the file does. Another look tells them apart.
    file.peek();
    if (!file.eof())
        return std::nullopt;
    return std::move(bytes).str();
}
