#pragma once

#include "platform/text/Text.h"

#include <string>
#include <string_view>

class IStream;

/// Comparing, trimming and cutting texts.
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

    /// The part after the last of any of the separators; all of it when there is none.
    static std::u16string_view GetAfterLast(std::u16string_view text, std::u16string_view separators);
    static std::u16string_view GetBeforeFirst(std::u16string_view text, std::u16string_view separators);

    /// Empty when the text ends before the part does.
    static std::u16string_view Mid(std::u16string_view text, std::size_t start, std::size_t count);

    /// A text in a stream: its length in bytes, 32 bits wide, and its characters. Failures are standard exceptions.
    static void WriteToStream(std::u16string_view text, IStream* stream);
    static std::u16string ReadFromStream(IStream* stream);
};
