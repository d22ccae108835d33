#include "platform/com/Variant.h"

#include <limits>

Text ToText(const Variant& value)
{
    const auto convert = [](const auto& held) -> Text {
        using Held = std::remove_cvref_t<decltype(held)>;
        if constexpr (std::same_as<Held, std::monostate>)
            return u"";
        else if constexpr (std::same_as<Held, Text>)
            return held;
        else if constexpr (std::same_as<Held, bool>)
            return held ? u"-1" : u"0";
        else if constexpr (std::integral<Held>)
            return PrintNumber(held);
        else if constexpr (std::floating_point<Held>)
            return PrintNumber(held, std::chars_format::general, std::numeric_limits<Held>::digits10);
        else
            throw ComError(DISP_E_TYPEMISMATCH);
    };
    return std::visit(convert, value);
}

std::chrono::year_month_day ToDate(const Variant& value)
{
    const Text text = ToText(value);
    const std::u16string_view digits = text;
    if (digits.size() != 10 || digits[4] != u'-' || digits[7] != u'-')
        throw ComError(DISP_E_TYPEMISMATCH);

    const auto year = ParseNumber<unsigned>(digits.substr(0, 4));
    const auto month = ParseNumber<unsigned>(digits.substr(5, 2));
    const auto day = ParseNumber<unsigned>(digits.substr(8, 2));
    const std::chrono::year_month_day date{std::chrono::year(static_cast<int>(year.value)),
                                           std::chrono::month(month.value), std::chrono::day(day.value)};
    if (!year || !date.ok())
        throw ComError(DISP_E_TYPEMISMATCH);
    return date;
}
