#pragma once

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <concepts>
#include <string>
#include <string_view>
#include <system_error>

// These convert between numbers and texts. They don't depend on the process locale: the decimal point is always a
// point.

/// Converts to true when the text was a number within the range of the type. Otherwise, the error is `invalid_argument`
/// or `result_out_of_range`.
template <typename Number>
struct ParsedNumber
{
    Number value{};
    std::errc error{};

    explicit operator bool() const { return error == std::errc(); }
};

/// Reads the whole text as a number. It must have no blanks and no plus sign. Infinity and not-a-number are errors.
template <typename Number>
ParsedNumber<Number> ParseNumber(std::u16string_view text, int base = 10)
{
    std::string digits(text.size(), '?');
    std::transform(text.begin(), text.end(), digits.begin(),
                   [](char16_t unit) { return unit < 0x80 ? static_cast<char>(unit) : '?'; });
    const char* const last = digits.data() + digits.size();

    Number value{};
    std::from_chars_result end;
    if constexpr (std::floating_point<Number>)
        end = std::from_chars(digits.data(), last, value);
    else
        end = std::from_chars(digits.data(), last, value, base);

    if (end.ptr != last || end.ec == std::errc::invalid_argument)
        return {{}, std::errc::invalid_argument};
    if constexpr (std::floating_point<Number>) {
        if (!std::isfinite(value))
            return {{}, std::errc::invalid_argument};
    }
    return {value, end.ec};
}

template <std::integral Integer>
std::u16string PrintNumber(Integer value, int base = 10)
{
    std::array<char, 65> buffer;
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, base);
    return {buffer.data(), end.ptr};
}

/// Works like `printf` with "%.*f" (fixed) and "%.*g" (general).
std::u16string PrintNumber(double value, std::chars_format format, int precision);
