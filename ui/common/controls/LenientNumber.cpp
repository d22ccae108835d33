/*
 * Reads decimal digits up to the first other character, after optional white space and one sign,
 * so that " 12 mm" gives 12.
 */
#include "ui/common/controls/LenientNumber.h"

#include <algorithm>
#include <limits>

std::uint32_t TextToULong(std::u16string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(u" \t\n\v\f\r"), text.size()));
    const bool isNegative = text.starts_with(u'-');
    if (isNegative || text.starts_with(u'+'))
        text.remove_prefix(1);

    constexpr std::uint64_t largest = std::numeric_limits<std::uint32_t>::max();
    std::uint64_t number = 0;
    for (const char16_t digit : text) {
        if (digit < u'0' || digit > u'9')
            break;
        number = number * 10 + static_cast<std::uint64_t>(digit - u'0');
        // Tested after each digit, so the 64-bit number can't overflow. The sign no longer matters
        // here: "-5000000000" also gives 4294967295.
        if (number > largest)
            return static_cast<std::uint32_t>(largest);
    }
    const auto result = static_cast<std::uint32_t>(number);
    return isNegative ? 0 - result : result;
}
