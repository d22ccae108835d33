#include "core/SupportedLanguage.h"

#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/XMLLoader.h"

#include <algorithm>

namespace {

constexpr std::u16string_view English = u"9";

/// The part of a language's number that doesn't name its country.
constexpr std::uint32_t PrimaryLanguageBits = 0x3FF;

SupportedLanguage FindLanguageInDocument(const Xml::Document& document, std::u16string_view languageId)
{
    const std::vector<Xml::Node> languages = document.SelectNodes(u"//languages/language");
    const auto isListed = [&](std::u16string_view id) {
        return std::ranges::any_of(languages, [&](const auto& entry) { return entry.GetAttribute(u"lcid") == id; });
    };
    if (isListed(languageId))
        return {languageId, true};
    const std::u16string primary =
        CConversions::ulong_to_string(CConversions::to_ulong(languageId) & PrimaryLanguageBits);
    if (isListed(primary))
        return {primary, true};
    return {English, false};
}

} // namespace

SupportedLanguage FindSupportedLanguage(std::u16string_view languageFile, std::u16string_view languageId)
try {
    CXMLLoaderImpl loader; // of its own, as the shared one must not follow references to other files
    loader.SetResolveExternals(true);
    const auto document = loader.LoadFromFile(languageFile, Validation::Off);
    return FindLanguageInDocument(document, languageId);
} catch (...) {
    LogCurrentException({});
    return {English, true};
}
