#pragma once

#include <algorithm>
#include <string_view>

// These functions classify characters. They don't depend on the process locale.

/// These characters may surround a value in a document.
constexpr std::u16string_view WhiteSpace = u" \t\r\n";

constexpr bool IsWhiteSpace(char16_t unit)
{
    return unit == u' ' || unit == u'\n' || unit == u'\t' || unit == u'\r';
}
constexpr bool IsControlCharacter(char16_t unit)
{
    return unit < u' ' || (unit >= 0x7F && unit < 0xA0);
}
constexpr bool IsDigit(char16_t unit)
{
    return unit >= u'0' && unit <= u'9';
}
constexpr bool IsAsciiLetter(char16_t unit)
{
    return (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z');
}

// A character that needs more than 16 bits is written as a high and a low surrogate.
constexpr bool IsHighSurrogate(char32_t unit)
{
    return unit >= 0xD800 && unit < 0xDC00;
}
constexpr bool IsLowSurrogate(char32_t unit)
{
    return unit >= 0xDC00 && unit < 0xE000;
}

/// Changes only the letters from a to z.
constexpr char16_t ToAsciiUpper(char16_t unit)
{
    return unit >= u'a' && unit <= u'z' ? static_cast<char16_t>(unit - u'a' + u'A') : unit;
}

constexpr std::u16string_view TrimLeft(std::u16string_view text)
{
    return text.substr(std::min(text.find_first_not_of(WhiteSpace), text.size()));
}
constexpr std::u16string_view TrimRight(std::u16string_view text)
{
    return text.substr(0, text.find_last_not_of(WhiteSpace) + 1);
}
constexpr std::u16string_view Trim(std::u16string_view text)
{
    return TrimLeft(TrimRight(text));
}
