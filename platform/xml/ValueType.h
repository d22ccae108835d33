#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Xml {

/// Tells what a schema allows as the value of an attribute or the text of an element.
class ValueType
{
public:
    /// Creates a type by the name that schemas use, such as "i4" or "boolean". An "enumeration" allows only the given
    /// words. Throws a `ComError` when there is no such type.
    ValueType(std::u16string_view name, std::vector<std::u16string> words);

    bool Accepts(std::u16string_view text) const;

private:
    /// This is null when only the words, or any text, are allowed.
    bool (*m_accepts)(std::u16string_view) = nullptr;
    std::vector<std::u16string> m_words;
};

} // namespace Xml
