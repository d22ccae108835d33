#include "platform/text/Utf8.h"

#include <cstddef>

namespace {

constexpr char32_t Replacement = 0xFFFD;

bool IsHighSurrogate(char32_t unit)
{
    return unit >= 0xD800 && unit < 0xDC00;
}
bool IsLowSurrogate(char32_t unit)
{
    return unit >= 0xDC00 && unit < 0xE000;
}

char32_t TakeCodePoint(std::u16string_view text, std::size_t& position)
{
    const char32_t first = text[position++];
    if (!IsHighSurrogate(first))
        return IsLowSurrogate(first) ? Replacement : first;
    if (position == text.size() || !IsLowSurrogate(text[position]))
        return Replacement;
    return 0x10000 + ((first - 0xD800) << 10) + (text[position++] - 0xDC00);
}

void AppendUtf8(std::string& bytes, char32_t codePoint)
{
    const auto append = [&bytes](char32_t byte) { bytes.push_back(static_cast<char>(byte)); };
    const auto appendTail = [&](int shift) { append(0x80 | ((codePoint >> shift) & 0x3F)); };

    if (codePoint < 0x80)
        return append(codePoint);
    if (codePoint < 0x800) {
        append(0xC0 | (codePoint >> 6));
        return appendTail(0);
    }
    if (codePoint < 0x10000) {
        append(0xE0 | (codePoint >> 12));
        appendTail(6);
        return appendTail(0);
    }
    append(0xF0 | (codePoint >> 18));
    appendTail(12);
    appendTail(6);
    appendTail(0);
}

char32_t TakeCodePoint(std::string_view bytes, std::size_t& position)
{
    const auto first = static_cast<unsigned char>(bytes[position++]);
    if (first < 0x80)
        return first;

    const int tailLength = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4)
        return Replacement;

    char32_t codePoint = first & (0x3F >> tailLength);
    for (int i = 0; i < tailLength; ++i) {
        if (position == bytes.size() || (static_cast<unsigned char>(bytes[position]) & 0xC0) != 0x80)
            return Replacement;
        codePoint = (codePoint << 6) | (static_cast<unsigned char>(bytes[position++]) & 0x3F);
    }

    constexpr char32_t smallest[] = {0x80, 0x800, 0x10000};
    const bool isSurrogate = IsHighSurrogate(codePoint) || IsLowSurrogate(codePoint);
    if (codePoint < smallest[tailLength - 1] || codePoint > 0x10FFFF || isSurrogate)
        return Replacement;
    return codePoint;
}

} // namespace

std::string ToUtf8(std::u16string_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    for (std::size_t position = 0; position < text.size();)
        AppendUtf8(bytes, TakeCodePoint(text, position));
    return bytes;
}

std::u16string FromUtf8(std::string_view bytes)
{
    std::u16string text;
    text.reserve(bytes.size());
    for (std::size_t position = 0; position < bytes.size();) {
        const char32_t codePoint = TakeCodePoint(bytes, position);
        if (codePoint < 0x10000) {
            text.push_back(static_cast<char16_t>(codePoint));
            continue;
        }
        text.push_back(static_cast<char16_t>(0xD800 + ((codePoint - 0x10000) >> 10)));
        text.push_back(static_cast<char16_t>(0xDC00 + ((codePoint - 0x10000) & 0x3FF)));
    }
    return text;
}
