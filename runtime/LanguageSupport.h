#pragma once

#include "platform/text/Text.h"
#include "runtime/ErrorCode.h"

#include <string_view>
#include <vector>

/// The texts of the current language, by key. Any thread may ask.
class CLanguageSupport
{
public:
    virtual ~CLanguageSupport() = default;

    virtual bool HasText(std::u16string_view key) const = 0;

    /// The text, or "##" and the key when there is none.
    virtual Text GetText(std::u16string_view key) const = 0;

    /// Loads the texts of one language (9 is English) from a file that holds all of them.
    /// With `keep`, texts that the new language lacks stay as they were.
    virtual void SetLanguageFromFile(std::u16string_view path, std::u16string_view language, bool keep) = 0;
    virtual void SetLanguageFromString(std::u16string_view xml, std::u16string_view language, bool keep) = 0;
    virtual void SetLanguageFromBinaryFile(std::u16string_view path, bool keep) = 0;

    /// The numbers of the languages in a file. It is read only when its texts aren't those that are loaded.
    virtual std::vector<Text> GetListedLanguages(std::u16string_view path) const = 0;

    virtual Text GetErrorTextKey(ErrorCode code) const = 0;
    virtual Text GetLanguage() const = 0;
    virtual void SetText(std::u16string_view key, Text text) = 0;
    virtual void SetMissingKeyPrefix(Text prefix) = 0;
    virtual void Clear() = 0;
};

CLanguageSupport& GetLanguageSupport();

/// Names a language text. Code that wraps its keys in it is found by the script that gathers them all.
struct TextKey
{
    std::u16string_view key;
    constexpr explicit TextKey(std::u16string_view text) : key(text) {}
    operator std::u16string_view() const { return key; }
};

Text GetLanguageText(std::u16string_view key);
