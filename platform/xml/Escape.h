#pragma once

#include <string>
#include <string_view>

namespace Xml {

enum class Place
{
    Text,
    Attribute,
};

/// Appends the text with the escapes that it needs between tags, or in the double quotes of an attribute.
void AppendEscaped(std::u16string& xml, std::u16string_view text, Place place);

/// Returns the text as XML can hold it. It is cut at a NUL, and other forbidden characters are replaced.
std::u16string ToXmlCharacters(std::u16string_view text);

} // namespace Xml
