/*
 * Keeps the texts of one language in a map and replaces them from an XML file, an XML string or a
 * binary file. Each loader first builds a complete new map without holding the lock, then
 * `TakeOver` installs it together with the file's path and the language under the exclusive lock.
 * Readers therefore see the old texts or the new ones but no mixture, and a load that fails while
 * reading leaves the old ones in place. Lookups take the lock shared, so they don't block each
 * other.
 */
#include "runtime/LanguageSupportImpl.h"

#include "platform/files/NativePath.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "runtime/BaseException.h"
#include "runtime/XMLLoader.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <limits>
#include <mutex>
#include <optional>
#include <utility>

namespace {

/// Returns the code that stands for the language inside the document.
std::u16string_view FindLanguageCode(const Xml::Document& document, std::u16string_view language)
{
    for (const auto& entry : document.SelectNodes(u"//languages/language")) {
        // Both conditions must hold, so an entry with the right number but no code is passed over
        // and a later one can still match.
        if (entry.GetAttribute(u"lcid") == language && entry.FindAttribute(u"code"))
            return entry.GetAttribute(u"code");
    }
    throw CBaseException(ErrorCode::LanguageNotSupported, language);
}

std::vector<Text> ReadListedLanguages(const Xml::Document& document)
{
    std::vector<Text> languages;
    for (const auto& entry : document.SelectNodes(u"//languages/language"))
        languages.emplace_back(entry.GetAttribute(u"lcid"));
    return languages;
}

Xml::Document LoadLanguageFile(std::u16string_view path)
{
    CXMLLoaderImpl loader; // The shared loader must not follow references to other files.
    loader.SetResolveExternals(true);
    return loader.LoadFromFile(path, Validation::Off);
}

LanguageTexts ReadTexts(const Xml::Document& document, std::u16string_view language)
{
    const std::u16string_view code = FindLanguageCode(document, language);
    LanguageTexts texts;
    // The key is on the parent of each `locale`. For a parent with key "A" and locales "en" and
    // "de", code "de" takes only the second text. Other locales get a null node and are skipped,
    // and a repeated key keeps its last text.
    for (const auto& locale : document.SelectNodes(u"//locale")) {
        const Xml::Node key =
            locale.GetAttribute(u"code") == code ? locale.Parent().FindAttribute(u"key") : Xml::Node();
        if (key)
            texts.insert_or_assign(std::u16string(key.Value()), Text(locale.InnerText()));
    }
    return texts;
}

/// Reads a file that holds one language: its number, then keys and texts, each between its length and a zero.
///
/// A text that reaches the very end of the file counts as cut off. Reading ends there, without this text.
class BinaryLanguageFile
{
public:
    explicit BinaryLanguageFile(std::string bytes) : m_bytes(std::move(bytes)) {}

    std::optional<std::uint32_t> ReadNumber()
    {
        if (!HasMoreThan(4))
            return std::nullopt;
        std::uint32_t number = 0;
        // The lowest byte comes first: 09 00 00 00 gives 9. The cast to `unsigned char` keeps
        // bytes from 0x80 up from being extended with sign bits.
        for (unsigned byte = 0; byte < 4; ++byte)
            number |= std::uint32_t(static_cast<unsigned char>(m_bytes[m_position++])) << (8 * byte);
        return number;
    }

    std::optional<std::u16string> ReadText()
    {
        const auto length = ReadNumber();
        // The length counts 16-bit units, so it is doubled in 64 bits. In 32 bits, a length of
        // 0x80000000 would wrap to 0 and pass the check.
        if (!length || !HasMoreThan(std::uint64_t(*length) * 2))
            return std::nullopt;
        std::u16string text;
        text.reserve(*length);
        for (std::uint32_t unit = 0; unit < *length; ++unit, m_position += 2)
            text += static_cast<char16_t>(static_cast<unsigned char>(m_bytes[m_position]) |
                                          static_cast<unsigned char>(m_bytes[m_position + 1]) << 8);
        // Skips the two-byte zero after the text. If only one byte is left, the position stops at
        // the end, because `HasMoreThan` subtracts it from the size without sign and would wrap
        // beyond that.
        m_position = std::min<std::uint64_t>(m_position + 2, m_bytes.size());
        // The text ends at its first zero, even when the stored length goes further.
        return text.substr(0, text.find(u'\0'));
    }

private:
    bool HasMoreThan(std::uint64_t count) const { return m_bytes.size() - m_position > count; }

    std::string m_bytes;
    std::uint64_t m_position = 0;
};

[[noreturn]] void ThrowSystemError(int error)
{
    // The system's error number travels in the `ErrorCode` unchanged.
    throw CBaseException(SourceLocation(u"ReadBinaryFile"), static_cast<ErrorCode>(error));
}

std::string ReadBinaryFile(const std::filesystem::path& path)
{
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (error)
        ThrowSystemError(error.value());
    if (size > std::numeric_limits<std::uint32_t>::max())
        throw CBaseException(ErrorCode::OutOfMemory);

    std::string bytes(size, '\0');
    // A failed read need not set `errno`. Clearing it first prevents an older error from being
    // reported, and `EIO` stands in when it is still 0.
    errno = 0;
    if (!std::ifstream(path, std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(size)))
        ThrowSystemError(errno != 0 ? errno : EIO);
    return bytes;
}

} // namespace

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

void CLanguageSupportImpl::SetLanguageFromFile(std::u16string_view path, std::u16string_view language, bool keep)
try {
    // Loading the same file and language again does nothing, so texts changed through `SetText`
    // meanwhile are kept.
    if (IsLoaded(path, language))
        return;
    const auto document = LoadLanguageFile(path);
    TakeOver(ReadTexts(document, language), {std::u16string(path), ReadListedLanguages(document)}, language, keep);
} catch (...) {
    throw CaptureCurrentException();
}

void CLanguageSupportImpl::SetLanguageFromString(std::u16string_view xml, std::u16string_view language, bool keep)
try {
    // The empty file record makes `SetLanguageFromFile` read its file again later, even if it was
    // loaded before this string.
    TakeOver(ReadTexts(CXMLLoaderImpl().LoadFromString(xml), language), {}, language, keep);
} catch (...) {
    throw CaptureCurrentException();
}

void CLanguageSupportImpl::SetLanguageFromBinaryFile(std::u16string_view path, bool keep)
try {
    // A binary file holds one language, so the path alone decides.
    if (IsLoaded(path))
        return;
    BinaryLanguageFile file(ReadBinaryFile(NativePath(path)));
    const auto language = file.ReadNumber();
    LanguageTexts texts;
    // Keys and texts alternate. The loop ends at the first incomplete one, and a key whose text is
    // missing is dropped.
    while (auto key = file.ReadText()) {
        auto text = file.ReadText();
        if (!text)
            break;
        texts.insert_or_assign(std::move(*key), Text(std::move(*text)));
    }
    TakeOver(std::move(texts), {std::u16string(path)}, language ? Text(PrintNumber(*language)) : Text(), keep);
} catch (...) {
    throw CaptureCurrentException();
}

std::vector<Text> CLanguageSupportImpl::GetListedLanguages(std::u16string_view path) const
{
    {
        // The inner block releases the lock before the file is read, so a slow disk doesn't hold
        // up writers. A binary file records no languages, so its path doesn't match here.
        const std::shared_lock lock(m_lock);
        if (m_file.path == path && !m_file.languages.empty())
            return m_file.languages;
    }
    return ReadListedLanguages(LoadLanguageFile(path));
}

Text CLanguageSupportImpl::GetErrorTextKey(ErrorCode code) const
{
    // Only the low 16 bits of the code go into the key: code 7 gives "ERROR_TEXT_7".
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
    m_file = {};
    m_language = {};
}

bool CLanguageSupportImpl::IsLoaded(std::u16string_view path, std::optional<std::u16string_view> language) const
{
    const std::shared_lock lock(m_lock);
    // Without a language, `m_language` is compared with itself, which leaves only the path to
    // decide.
    return m_file.path == path && m_language == language.value_or(m_language);
}

void CLanguageSupportImpl::TakeOver(LanguageTexts texts, LanguageFile file, Text language, bool keep)
{
    const std::unique_lock lock(m_lock);
    // `merge` moves over only keys that the new map lacks, so new texts win. Old A=1, B=2 and new
    // A=3 give A=3, B=2.
    if (keep)
        texts.merge(m_texts);
    // The old map ends up in the parameter, which outlives the lock, so its texts are freed
    // without blocking readers.
    m_texts.swap(texts);
    m_file = std::move(file);
    // When texts are kept and the file gave no language number, the former language stays too.
    if (!keep || !language.IsNull())
        m_language = std::move(language);
}

Text GetLanguageText(std::u16string_view key)
{
    return GetLanguageSupport().GetText(key);
}
