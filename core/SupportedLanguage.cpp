/*
 * Picks the language id to use by trying the exact id, then the id without its country, then
 * English.
 */
#include "core/SupportedLanguage.h"

#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>
#include <vector>

namespace {

constexpr std::u16string_view english = u"9";

/// These bits of a language's number name the language without its country.
constexpr std::uint32_t primaryLanguageBits = 0x3FF;

} // namespace

SupportedLanguage FindSupportedLanguage(std::u16string_view languageFile, std::u16string_view languageId)
try {
    const std::vector<Text> languages = GetLanguageSupport().GetListedLanguages(languageFile);
    const auto isListed = [&](std::u16string_view id) {
        return std::ranges::any_of(languages, [&](const Text& listed) { return listed == id; });
    };
    if (isListed(languageId))
        return {languageId, true};
    // The mask clears the bits above the lowest ten. For example, 3084 (0xC0C) becomes 12 (0x00C),
    // which is looked up as "12".
    const std::u16string primary =
        CConversions::ulong_to_string(CConversions::to_ulong(languageId) & primaryLanguageBits);
    if (isListed(primary))
        return {primary, true};
    return {english, false};
} catch (...) {
    LogCurrentException({});
    // After a failure, the id is English and not the requested one, although the flag says
    // supported.
    return {english, true};
}
