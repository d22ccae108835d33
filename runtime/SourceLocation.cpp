#include "runtime/SourceLocation.h"

#include "platform/text/Format.h"
#include "platform/text/Utf8.h"

namespace {

/// The file's name without its folders and its extension.
std::string_view StemOf(std::string_view path)
{
    path.remove_prefix(path.find_last_of('/') + 1);
    return path.substr(0, path.find_last_of('.'));
}

} // namespace

std::u16string SourceLocation::ToString() const
{
    return FormatSourceLocation(m_method, FromUtf8(StemOf(m_place.file_name())),
                                static_cast<std::int32_t>(m_place.line()));
}

std::u16string FormatSourceLocation(std::u16string_view method, std::u16string_view file, std::int32_t line)
{
    return Format(u"%s (%s:%d)", method, file, line);
}
