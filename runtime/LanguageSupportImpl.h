#pragma once

#include "runtime/LanguageSupport.h"

#include <functional>
#include <map>
#include <shared_mutex>
#include <string>

/// Keeps the texts of one language in memory. A load that fails changes nothing.
class CLanguageSupportImpl final : public CLanguageSupport
{
public:
    bool HasText(std::u16string_view key) const override;
    Text GetText(std::u16string_view key) const override;

    void SetLanguageFromFile(std::u16string_view path, std::u16string_view language, bool keep) override;
    void SetLanguageFromString(std::u16string_view xml, std::u16string_view language, bool keep) override;
    void SetLanguageFromBinaryFile(std::u16string_view path, bool keep) override;

    Text GetErrorTextKey(ErrorCode code) const override;
    Text GetLanguage() const override;
    void SetText(std::u16string_view key, Text text) override;
    void SetMissingKeyPrefix(Text prefix) override;
    void Clear() override;

private:
    using Texts = std::map<std::u16string, Text, std::less<>>;

    mutable std::shared_mutex m_lock;
    Texts m_texts;
    std::u16string m_file;
    Text m_language;
    Text m_missingKeyPrefix = u"##";
};
