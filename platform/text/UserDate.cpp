#include "platform/text/UserDate.h"

#include "platform/text/Utf8.h"

#include <array>
#include <clocale>
#include <ctime>
#include <memory>
#include <type_traits>

std::u16string FormatUserDate(std::chrono::year_month_day date)
{
    const auto open = [](const char* name) { return newlocale(LC_TIME_MASK, name, nullptr); };
    locale_t settings = open("");
    if (!settings)
        settings = open("C");
    const std::unique_ptr<std::remove_pointer_t<locale_t>, decltype(&freelocale)> owner(settings, &freelocale);

    const std::chrono::weekday weekday{std::chrono::sys_days(date)};
    std::tm parts{};
    parts.tm_year = static_cast<int>(date.year()) - 1900;
    parts.tm_mon = static_cast<int>(static_cast<unsigned>(date.month())) - 1;
    parts.tm_mday = static_cast<int>(static_cast<unsigned>(date.day()));
    parts.tm_wday = static_cast<int>(weekday.c_encoding());

    std::array<char, 256> text;
    return FromUtf8({text.data(), strftime_l(text.data(), text.size(), "%x", &parts, settings)});
}
