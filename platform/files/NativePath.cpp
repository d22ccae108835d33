#include "platform/files/NativePath.h"

#include "platform/text/Utf8.h"

#include <algorithm>
#include <string>

namespace {

bool EqualIgnoringCase(std::string_view left, std::string_view right)
{
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; };
    return std::ranges::equal(left, right, {}, lower, lower);
}

std::filesystem::path FindIgnoringCase(const std::filesystem::path& folder, const std::filesystem::path& name)
{
    std::error_code unreadable;
    std::filesystem::directory_iterator entry(folder.empty() ? "." : folder, unreadable);
    for (; !unreadable && entry != std::filesystem::directory_iterator(); entry.increment(unreadable))
        if (EqualIgnoringCase(entry->path().filename().native(), name.native()))
            return folder / entry->path().filename();
    return folder / name;
}

} // namespace

std::filesystem::path NativePath(std::u16string_view path)
{
    std::string text = ToUtf8(path);
    std::ranges::replace(text, '\\', '/');

    const std::filesystem::path written = text;
    std::error_code missing;
    if (std::filesystem::exists(written, missing))
        return written;

    std::filesystem::path found;
    for (const auto& part : written)
        found = std::filesystem::exists(found / part, missing) ? found / part : FindIgnoringCase(found, part);
    return found;
}
