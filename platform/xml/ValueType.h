#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Xml {

/// What a schema allows as the value of an attribute or the text of an element.
class ValueType
{
public:
    /// A type by the name that schemas use: "i4", "boolean", "enumeration" with its words. Throws a `ComError` when
    /// there is no such type.
    ValueType(std::u16string_view name, std::vector<std::u16string> words);

    bool Accepts(std::u16string_view text) const;

private:
    /// Null when only the words, or any text, will do.
    bool (*m_accepts)(std::u16string_view) = nullptr;
    std::vector<std::u16string> m_words;
};

} // namespace Xml
