#pragma once

#include <string>
#include <string_view>

namespace Xml {

enum class Place
{
    Text,
    Attribute,
};

/// Appends the text as it is written between tags, or in the double quotes of an attribute.
void AppendEscaped(std::u16string& xml, std::u16string_view text, Place place);

/// The text as XML can hold it: cut at a NUL, other forbidden characters replaced.
std::u16string ToXmlCharacters(std::u16string_view text);

} // namespace Xml
