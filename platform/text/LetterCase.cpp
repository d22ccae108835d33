#include "platform/text/LetterCase.h"

#include <algorithm>
#include <clocale>
#include <cwctype>

namespace {

locale_t UnicodeLocale()
{
    static const locale_t locale = [] {
        const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return unicode ? unicode : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return locale;
}

} // namespace

char16_t ToLower(char16_t letter)
{
    if (letter < 0x80)
        return letter >= u'A' && letter <= u'Z' ? static_cast<char16_t>(letter - u'A' + u'a') : letter;
    return static_cast<char16_t>(towlower_l(letter, UnicodeLocale()));
}

bool EqualsIgnoringCase(std::u16string_view text, std::u16string_view other)
{
    return std::ranges::equal(text, other, {}, ToLower, ToLower);
}
