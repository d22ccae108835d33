/*
 * Offers small text helpers, and stores texts in a stream with a length in front. The functions
 * keep no state. Those that return a view point into the text they were given, so that text must
 * outlive the result. The stream functions signal a missing stream with std::invalid_argument and
 * a failed transfer with std::runtime_error.
 */
#include "runtime/StringUtilities.h"

#include "platform/com/Stream.h"
#include "platform/text/Characters.h"
#include "platform/text/Format.h"
#include "platform/text/LetterCase.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace {

void RequireSuccess(HRESULT result, std::u16string_view whatFailed)
{
    // Anything but S_OK throws, including other success codes.
    if (result != S_OK)
        throw std::runtime_error(ToUtf8(Format(u"%s. HRESULT=%ld", whatFailed, result)));
}

} // namespace

bool CStringUtilities::AreEqual(std::u16string_view text, std::u16string_view other, bool ignoreCase)
{
    return ignoreCase ? EqualsIgnoringCase(text, other) : text == other;
}

std::u16string CStringUtilities::ToLower(std::u16string_view text)
{
    std::u16string result(text);
    // Each UTF-16 unit is converted on its own, so the length stays the same. The leading colons
    // select the free function; the plain name would mean this class's own method.
    std::ranges::transform(result, result.begin(), ::ToLower);
    return result;
}

std::u16string_view CStringUtilities::TrimLeft(std::u16string_view text)
{
    // Without the colons this would call itself. The same holds for TrimRight and Trim.
    return ::TrimLeft(text);
}

std::u16string_view CStringUtilities::TrimRight(std::u16string_view text)
{
    return ::TrimRight(text);
}

std::u16string_view CStringUtilities::Trim(std::u16string_view text)
{
    return ::Trim(text);
}

std::u16string CStringUtilities::ReplaceFirst(std::u16string_view text, std::u16string_view search,
                                              std::u16string_view replacement)
{
    std::u16string result(text);
    const std::size_t position = text.find(search);
    // Only the first match is replaced: "a.b.c" with "." and "-" becomes "a-b.c".
    return position == text.npos ? result : result.replace(position, search.size(), replacement);
}

bool CStringUtilities::Contains(std::u16string_view text, std::u16string_view search)
{
    return text.find(search) != text.npos;
}

bool CStringUtilities::StartsWith(std::u16string_view text, std::u16string_view prefix)
{
    return text.starts_with(prefix);
}

bool CStringUtilities::EndsWith(std::u16string_view text, std::u16string_view suffix)
{
    return text.ends_with(suffix);
}

void CStringUtilities::AddPart(std::u16string& list, std::u16string_view part, std::u16string_view separator)
{
    // An empty list gets no separator, so an empty first part leaves no trace. An empty part added
    // to "a" with ";" gives "a;".
    list.append(list.empty() ? u"" : separator).append(part);
}

std::u16string_view CStringUtilities::GetAfterLast(std::u16string_view text, std::u16string_view separators)
{
    // Each character in separators counts on its own: with "/\" the text "a/b\c" gives "c".
    // Without a match, npos + 1 wraps to 0.
    return text.substr(text.find_last_of(separators) + 1);
}

std::u16string_view CStringUtilities::GetBeforeFirst(std::u16string_view text, std::u16string_view separators)
{
    // Without a separator the count is npos and the whole text is returned. A text that begins
    // with one gives an empty result.
    return text.substr(0, text.find_first_of(separators));
}

std::u16string_view CStringUtilities::Mid(std::u16string_view text, std::size_t start, std::size_t count)
{
    // Subtracting avoids the overflow that start + count could have, and the first test keeps the
    // subtraction from wrapping. In "abcdef", start 4 with count 2 gives "ef", but count 3 gives
    // nothing, where substr would still return "ef".
    if (start > text.size() || count > text.size() - start)
        return {};
    return text.substr(start, count);
}

void CStringUtilities::WriteToStream(std::u16string_view text, IStream* stream)
{
    if (!stream)
        throw std::invalid_argument("CStringUtilities::WriteToStream: Stream is null");
    // The length counts bytes, not characters, and no terminator is added: "ab" is stored as the
    // number 4 and four bytes.
    const std::size_t size = text.size() * sizeof(char16_t);
    if (size > std::numeric_limits<std::uint32_t>::max())
        throw std::invalid_argument("CStringUtilities::WriteToStream: Text is too long");

    constexpr std::u16string_view failure = u"CStringUtilities::WriteToStream: Failed writing to stream";
    const auto length = static_cast<std::uint32_t>(size);
    RequireSuccess(WriteExactly(*stream, &length, sizeof length), failure);
    if (length > 0)
        RequireSuccess(WriteExactly(*stream, text.data(), length), failure);
}

std::u16string CStringUtilities::ReadFromStream(IStream* stream)
{
    if (!stream)
        throw std::invalid_argument("CStringUtilities::ReadFromStream: Stream is null");

    constexpr std::u16string_view failure = u"CStringUtilities::ReadFromStream: Failed reading from stream";
    std::uint32_t length = 0;
    std::uint32_t read = 0;
    RequireSuccess(ReadAvailable(*stream, &length, sizeof length, read), failure);
    // A stream that is already at its end gives an empty text, so the caller can't tell it from a
    // stored empty one. A length cut off after one to three bytes is an error.
    if (read == 0)
        return {};
    RequireSuccess(read == sizeof length ? S_OK : E_FAIL, failure);

    std::u16string text;
    RequireSuccess(ReadCharacters(*stream, length, text), failure);
    return text;
}
