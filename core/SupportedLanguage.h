#pragma once

#include "platform/text/Text.h"

#include <string_view>

struct SupportedLanguage
{
    /// That which comes next to the one that was asked for.
    Text id;
    bool isSupported = false;
};

/// Looks a language up in the language file: 2055 is served by 2055 or by 7, and else English takes its place. Without
/// the file, nothing is known against the language.
SupportedLanguage FindSupportedLanguage(std::u16string_view languageFile, std::u16string_view languageId);
