#pragma once

#include "platform/text/Text.h"

#include <string_view>

struct SupportedLanguage
{
    /// This is the closest match for the requested language.
    Text id;
    bool isSupported = false;
};

/// Looks a language up in the language file. For Swiss German (2055), it returns 2055 if that is listed, otherwise
/// German (7), otherwise English. Without the file, every language counts as supported.
SupportedLanguage FindSupportedLanguage(std::u16string_view languageFile, std::u16string_view languageId);
