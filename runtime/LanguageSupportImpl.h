#pragma once

#include "runtime/LanguageSupport.h"

#include <functional>
#include <map>
#include <optional>
#include <shared_mutex>
#include <string>
#include <vector>

using LanguageTexts = std::map<std::u16string, Text, std::less<>>;

/// Keeps the texts of one language in memory. A load that fails changes nothing.
class CLanguageSupportImpl final : public CLanguageSupport
{
public:
    bool HasText(std::u16string_view key) const override;
    Text GetText(std::u16string_view key) const override;

    void SetLanguageFromFile(std::u16string_view path, std::u16string_view language, bool keep) override;
    void SetLanguageFromString(std::u16string_view xml, std::u16string_view language, bool keep) override;
    void SetLanguageFromBinaryFile(std::u16string_view path, bool keep) override;

    std::vector<Text> GetListedLanguages(std::u16string_view path) const override;

    Text GetErrorTextKey(ErrorCode code) const override;
    Text GetLanguage() const override;
    void SetText(std::u16string_view key, Text text) override;
    void SetMissingKeyPrefix(Text prefix) override;
    void Clear() override;

private:
    bool IsLoaded(std::u16string_view path, std::optional<std::u16string_view> language = {}) const;
    struct LanguageFile
    {
        std::u16string path{};
        std::vector<Text> languages{};
    };
    /// Replaces the loaded texts. With `keep`, former texts stay when there is no new one, and so does the language.
    void TakeOver(LanguageTexts texts, LanguageFile file, Text language, bool keep);

    mutable std::shared_mutex m_lock;
    LanguageTexts m_texts;
    LanguageFile m_file;
    Text m_language;
    Text m_missingKeyPrefix = u"##";
};
