#include "platform/text/Utf8.h"

#include "platform/text/Characters.h"

#include <algorithm>
#include <cstddef>
#include <type_traits>

namespace {

constexpr char32_t replacement = 0xFFFD;

char32_t TakeCodePoint(std::u16string_view& text)
{
    const char32_t first = text.front();
    text.remove_prefix(1);
    if (!IsHighSurrogate(first))
        return IsLowSurrogate(first) ? replacement : first;
    if (text.empty() || !IsLowSurrogate(text.front()))
        return replacement;
    const char32_t second = text.front();
    text.remove_prefix(1);
    return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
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

char32_t TakeCodePoint(std::string_view& bytes)
{
    const auto first = static_cast<unsigned char>(bytes.front());
    bytes.remove_prefix(1);
    if (first < 0x80)
        return first;

    const int tailLength = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4)
        return replacement;

    char32_t codePoint = first & (0x3F >> tailLength);
    for (int i = 0; i < tailLength; ++i) {
        if (bytes.empty() || (static_cast<unsigned char>(bytes.front()) & 0xC0) != 0x80)
            return replacement;
        codePoint = (codePoint << 6) | (static_cast<unsigned char>(bytes.front()) & 0x3F);
        bytes.remove_prefix(1);
    }

    constexpr char32_t smallest[] = {0x80, 0x800, 0x10000};
    const bool isSurrogate = IsHighSurrogate(codePoint) || IsLowSurrogate(codePoint);
    if (codePoint < smallest[tailLength - 1] || codePoint > 0x10FFFF || isSurrogate)
        return replacement;
    return codePoint;
}

/// Returns how many units at the beginning of the text are ASCII. Most texts are ASCII as a whole.
template <typename Unit>
std::size_t AsciiLength(std::basic_string_view<Unit> text)
{
    // The compiler can check a whole block with a few instructions.
    constexpr std::size_t block = 16;
    std::size_t length = 0;
    for (; length + block <= text.size(); length += block) {
        unsigned bits = 0;
        for (std::size_t i = 0; i < block; ++i)
            bits |= static_cast<std::make_unsigned_t<Unit>>(text[length + i]);
        if (bits >= 0x80)
            break;
    }
    while (length < text.size() && static_cast<std::make_unsigned_t<Unit>>(text[length]) < 0x80)
        ++length;
    return length;
}

/// Moves the ASCII characters at the beginning of a text to the end of another.
template <typename From, typename To>
void TakeAscii(std::basic_string_view<From>& from, std::basic_string<To>& to)
{
    const std::size_t length = AsciiLength(from);
    const std::size_t end = to.size();
    to.resize(end + length);
    std::copy_n(from.begin(), length, to.begin() + end);
    from.remove_prefix(length);
}

void AppendUtf16(std::u16string& text, char32_t codePoint)
{
    if (codePoint < 0x10000)
        return text.push_back(static_cast<char16_t>(codePoint));
    text.push_back(static_cast<char16_t>(0xD800 + ((codePoint - 0x10000) >> 10)));
    text.push_back(static_cast<char16_t>(0xDC00 + ((codePoint - 0x10000) & 0x3FF)));
}

} // namespace

std::string ToUtf8(std::u16string_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    while (!text.empty()) {
        TakeAscii(text, bytes);
        while (!text.empty() && text.front() >= 0x80)
            AppendUtf8(bytes, TakeCodePoint(text));
    }
    return bytes;
}

std::u16string FromUtf8(std::string_view bytes)
{
    std::u16string text;
    text.reserve(bytes.size());
    while (!bytes.empty()) {
        TakeAscii(bytes, text);
        while (!bytes.empty() && static_cast<unsigned char>(bytes.front()) >= 0x80)
            AppendUtf16(text, TakeCodePoint(bytes));
    }
    return text;
}
