#pragma once

#include "platform/text/Text.h"

#include <string_view>

struct SupportedLanguage
{
    /// The closest match for the requested language.
    Text id;
    bool isSupported = false;
};

/// Looks a language up in the language file: for 2055 it returns 2055 or 7, whichever there is, or else English.
/// Without the file, every language counts as supported.
SupportedLanguage FindSupportedLanguage(std::u16string_view languageFile, std::u16string_view languageId);
