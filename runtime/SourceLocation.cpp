/*
 * Builds the text that names a place in the code from a method, the stem of the source file and
 * the line. A method name given to the constructor wins; otherwise the name is cut out of the
 * compiler's signature. The given name is held as a view, so its characters must live until
 * ToString has run.
 */
#include "runtime/SourceLocation.h"

#include "platform/text/Format.h"
#include "platform/text/Utf8.h"

namespace {

/// Returns the file's name without its folders and its extension.
std::string_view StemOf(std::string_view path)
{
    // Without a slash, npos + 1 wraps to 0 and nothing is removed.
    path.remove_prefix(path.find_last_of('/') + 1);
    return path.substr(0, path.find_last_of('.'));
}

} // namespace

std::u16string SourceLocation::ToString() const
{
    const std::u16string method =
        m_method.empty() ? FromUtf8(ExtractMethodName(m_place.function_name())) : std::u16string(m_method);
    return FormatSourceLocation(method, FromUtf8(StemOf(m_place.file_name())),
                                static_cast<std::int32_t>(m_place.line()));
}

std::string ExtractMethodName(std::string_view signature)
{
    std::string name;
    int depth = 0;
    // In "std::vector<int> {anonymous}::Load<T>(int)" the space drops "std::vector", bracketed
    // parts are skipped, and the parenthesis at depth 0 ends the loop with "::Load".
    for (const char letter : signature) {
        const bool opens = std::string_view("<({").find(letter) != std::string_view::npos;
        if (depth == 0 && letter == '(')
            break;
        if (depth == 0 && letter == ' ')
            name.clear(); // That was the type of the result.
        else if (depth == 0 && !opens)
            name += letter;

        // The depth changes only after the letter was handled, so a closing bracket still counts
        // as inside and is not added to the name.
        if (opens)
            ++depth;
        else if (std::string_view(">)}").find(letter) != std::string_view::npos)
            --depth;
    }
    return name.starts_with("::") ? name.substr(2) : name; // An anonymous namespace leaves these colons.
}

std::u16string FormatSourceLocation(std::u16string_view method, std::u16string_view file, std::int32_t line)
{
    return Format(u"%s (%s:%d)", method, file, line);
}
