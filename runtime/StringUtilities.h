#pragma once

#include "platform/text/Text.h"

#include <string>
#include <string_view>

class IStream;

/// Compares, trims and cuts texts.
class CStringUtilities
{
public:
    static bool AreEqual(std::u16string_view text, std::u16string_view other, bool ignoreCase = false);
    static std::u16string ToLower(std::u16string_view text);

    // White space is tab, line feed, carriage return and blank.
    static std::u16string_view TrimLeft(std::u16string_view text);
    static std::u16string_view TrimRight(std::u16string_view text);
    static std::u16string_view Trim(std::u16string_view text);

    /// An empty search text is found at the start.
    static std::u16string ReplaceFirst(std::u16string_view text, std::u16string_view search,
                                       std::u16string_view replacement);
    static bool Contains(std::u16string_view text, std::u16string_view search);
    static bool StartsWith(std::u16string_view text, std::u16string_view prefix);
    static bool EndsWith(std::u16string_view text, std::u16string_view suffix);

    /// Adds a part to a list. The separator stands between the parts.
    static void AddPart(std::u16string& list, std::u16string_view part, std::u16string_view separator);

    /// Returns the part after the last of these separators, or the whole text when there is none.
    static std::u16string_view GetAfterLast(std::u16string_view text, std::u16string_view separators);
    static std::u16string_view GetBeforeFirst(std::u16string_view text, std::u16string_view separators);

    /// Returns an empty text when the part goes beyond the end.
    static std::u16string_view Mid(std::u16string_view text, std::size_t start, std::size_t count);

    /// A text in a stream is its length in bytes, as a 32-bit number, followed by its characters. Failures throw
    /// standard exceptions.
    static void WriteToStream(std::u16string_view text, IStream* stream);
    static std::u16string ReadFromStream(IStream* stream);
};
