#include "platform/files/Paths.h"

#include "platform/files/NativePath.h"
#include "platform/text/Utf8.h"

#include <dlfcn.h>
#include <link.h>

namespace {

bool EndsWithSeparator(std::u16string_view path)
{
    return path.ends_with(u'/') || path.ends_with(u'\\');
}

} // namespace

std::u16string PathText(const std::filesystem::path& path)
{
    return FromUtf8(path.native());
}

bool IsAbsolutePath(std::u16string_view path)
{
    return path.starts_with(u'/') || path.find(u":\\") != path.npos;
}

std::u16string CombinePath(std::u16string_view folder, std::u16string_view fileName)
{
    std::u16string path(folder.empty() ? u"." : folder);
    if (!EndsWithSeparator(path))
        path += u'/';
    return path.append(fileName);
}

std::u16string JoinWithSlash(std::u16string_view first, std::u16string_view second)
{
    std::u16string path(first);
    if (!first.ends_with(u'/'))
        path += u'/';
    return path.append(second);
}

std::filesystem::path GetModulePath(const void* address)
{
    Dl_info info{};
    link_map* module = nullptr;
    if (!dladdr1(address, &info, reinterpret_cast<void**>(&module), RTLD_DL_LINKMAP) || !module)
        return {};

    // The program itself has no name in this list, and `info` only knows how it was called.
    const std::string_view name = module->l_name;
    return name.empty() ? std::filesystem::read_symlink("/proc/self/exe") : std::filesystem::absolute(name);
}

std::u16string GetModuleDirectory(const void* address)
{
    return PathText(GetModulePath(address).parent_path() / "");
}

std::u16string GetModuleBaseName(const void* address)
{
    return PathText(GetModulePath(address).stem());
}

bool FileExists(std::u16string_view path)
{
    std::error_code error;
    return std::filesystem::exists(NativePath(path), error);
}
