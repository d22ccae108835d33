#pragma once

#include "platform/text/Text.h"
#include "runtime/ErrorCode.h"

#include <string_view>
#include <vector>

/// Holds the texts of the current language by their keys. Any thread may use it.
class CLanguageSupport
{
public:
    virtual ~CLanguageSupport() = default;

    virtual bool HasText(std::u16string_view key) const = 0;

    /// Returns the text, or "##" and the key when there is none.
    virtual Text GetText(std::u16string_view key) const = 0;

    /// Loads the texts of one language (9 is English) from a file that holds all of them. With `keep`, texts that the
    /// new language lacks keep their former language.
    virtual void SetLanguageFromFile(std::u16string_view path, std::u16string_view language, bool keep) = 0;
    virtual void SetLanguageFromString(std::u16string_view xml, std::u16string_view language, bool keep) = 0;
    virtual void SetLanguageFromBinaryFile(std::u16string_view path, bool keep) = 0;

    /// Returns the numbers of the languages in a file. The file is read only when it isn't the one that is loaded.
    virtual std::vector<Text> GetListedLanguages(std::u16string_view path) const = 0;

    virtual Text GetErrorTextKey(ErrorCode code) const = 0;
    virtual Text GetLanguage() const = 0;
    virtual void SetText(std::u16string_view key, Text text) = 0;
    virtual void SetMissingKeyPrefix(Text prefix) = 0;
    virtual void Clear() = 0;
};

CLanguageSupport& GetLanguageSupport();

/// Names a language text. Wrap every key in it: a script finds the keys by this name.
struct TextKey
{
    std::u16string_view key;
    constexpr explicit TextKey(std::u16string_view text) : key(text) {}
    operator std::u16string_view() const { return key; }
};

Text GetLanguageText(std::u16string_view key);
