#include "runtime/LanguageSupportImpl.h"

#include "platform/text/Format.h"
#include "runtime/BaseException.h"

#include <mutex>
#include <utility>

bool CLanguageSupportImpl::HasText(std::u16string_view key) const
{
    const std::shared_lock lock(m_lock);
    return m_texts.contains(key);
}

Text CLanguageSupportImpl::GetText(std::u16string_view key) const
{
    const std::shared_lock lock(m_lock);
    const auto entry = m_texts.find(key);
    return entry != m_texts.end() ? entry->second : Text(m_missingKeyPrefix.ToString().append(key));
}

void CLanguageSupportImpl::SetLanguageFromFile(std::u16string_view path, std::u16string_view, bool)
{
    throw CBaseException(SourceLocation(u"CLanguageSupportImpl::SetLanguageFromFile"), ErrorCode::NotSupported, path);
}

void CLanguageSupportImpl::SetLanguageFromString(std::u16string_view, std::u16string_view, bool)
{
    throw CBaseException(SourceLocation(u"CLanguageSupportImpl::SetLanguageFromString"), ErrorCode::NotSupported);
}

void CLanguageSupportImpl::SetLanguageFromBinaryFile(std::u16string_view path, bool)
{
    throw CBaseException(SourceLocation(u"CLanguageSupportImpl::SetLanguageFromBinaryFile"), ErrorCode::NotSupported,
                         path);
}

Text CLanguageSupportImpl::GetErrorTextKey(ErrorCode code) const
{
    return Format(u"ERROR_TEXT_%d", static_cast<std::uint16_t>(code));
}

Text CLanguageSupportImpl::GetLanguage() const
{
    const std::shared_lock lock(m_lock);
    return m_language;
}

void CLanguageSupportImpl::SetText(std::u16string_view key, Text text)
{
    const std::unique_lock lock(m_lock);
    m_texts.insert_or_assign(std::u16string(key), std::move(text));
}

void CLanguageSupportImpl::SetMissingKeyPrefix(Text prefix)
{
    const std::unique_lock lock(m_lock);
    m_missingKeyPrefix = std::move(prefix);
}

void CLanguageSupportImpl::Clear()
{
    const std::unique_lock lock(m_lock);
    m_texts.clear();
    m_file.clear();
    m_language = {};
}

Text GetLanguageText(std::u16string_view key)
{
    return GetLanguageSupport().GetText(key);
}
