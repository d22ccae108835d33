#include "platform/files/ScratchFolder.h"

#include <cerrno>
#include <cstdlib>
#include <string>

ScratchFolder::ScratchFolder()
{
    std::string name = std::filesystem::temp_directory_path() / "zvq50-XXXXXX";
    if (!mkdtemp(name.data()))
        throw std::filesystem::filesystem_error("no temporary folder", name,
                                                std::error_code(errno, std::generic_category()));
    m_path = name;
}

ScratchFolder::~ScratchFolder()
{
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
}
