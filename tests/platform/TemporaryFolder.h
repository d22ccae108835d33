#pragma once

#include "platform/files/Paths.h"
#include "platform/files/ScratchFolder.h"

#include <fstream>
#include <iterator>
#include <string>

/// A folder of its own for a test, gone at its end.
class TemporaryFolder : public ScratchFolder
{
public:
    /// A name in it, as the functions of the system take it.
    std::u16string operator/(std::u16string_view name) const { return CombinePath(PathText(Path()), name); }

    void Write(const std::filesystem::path& name, std::string_view content) const
    {
        std::filesystem::create_directories((Path() / name).parent_path());
        std::ofstream(Path() / name, std::ios::binary) << content;
    }
    std::string Read(const std::filesystem::path& name) const
    {
        std::ifstream file(Path() / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
};
