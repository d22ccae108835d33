/*
 * Makes text fit for XML in two steps. ToXmlCharacters replaces what XML forbids even as an
 * escape, and AppendEscaped writes the rest so that a parser reads the same text back. Neither
 * calls the other.
 */
#include "platform/xml/Escape.h"

#include "platform/text/Characters.h"

namespace Xml {

namespace {

/// Returns what is written for the character, or an empty text when it needs no escape.
constexpr std::u16string_view EscapeOf(char16_t unit, Place place)
{
    const auto inAttribute = [place](std::u16string_view text) {
        return place == Place::Attribute ? text : std::u16string_view();
    };
    switch (unit) {
    case u'&':
        return u"&amp;";
    case u'<':
        return u"&lt;";
    case u'>':
        return u"&gt;";
    // A parser turns a raw carriage return into a line feed, so it is escaped in both places.
    case u'\r':
        return u"&#13;";
    case u'"':
        return inAttribute(u"&quot;");
    // A parser would read these as blanks.
    case u'\n':
        return inAttribute(u"&#10;");
    case u'\t':
        return inAttribute(u"&#9;");
    default:
        return {};
    }
}

} // namespace

void AppendEscaped(std::u16string& xml, std::u16string_view text, Place place)
{
    // Everything before this index is already in `xml`. For "a<b", index 1 appends "a" and the
    // escape, and the last append adds "b".
    std::size_t written = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::u16string_view escape = EscapeOf(text[i], place);
        if (escape.empty())
            continue;
        xml.append(text.substr(written, i - written)).append(escape);
        written = i + 1;
    }
    xml.append(text.substr(written));
}

std::u16string ToXmlCharacters(std::u16string_view text)
{
    constexpr char16_t replacement = 0xFFFD;
    std::u16string result(text.substr(0, text.find(u'\0')));
    for (std::size_t i = 0; i < result.size(); ++i) {
        const char16_t unit = result[i];
        // A high surrogate needs a low one right after it. The pair D83D DE00 stays, and a lone
        // D83D becomes U+FFFD.
        const bool isPair = IsHighSurrogate(unit) && i + 1 < result.size() && IsLowSurrogate(result[i + 1]);
        if (isPair)
            ++i;
        else if ((unit < u' ' && !IsWhiteSpace(unit)) || IsHighSurrogate(unit) || IsLowSurrogate(unit) ||
                 unit >= 0xFFFE)
            result[i] = replacement;
    }
    return result;
}

} // namespace Xml
