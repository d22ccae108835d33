#pragma once

#include "platform/com/ComError.h"
#include "platform/text/Numbers.h"
#include "platform/text/Text.h"

#include <chrono>
#include <concepts>
#include <cstdint>
#include <type_traits>
#include <utility>
#include <variant>

namespace VariantValue {

/// Stands for a missing value. Unlike an empty value, it can't even be read as a text.
struct Null
{
    friend bool operator==(Null, Null) = default;
};

struct Currency
{
    std::int64_t tenThousandths = 0;
    friend bool operator==(Currency, Currency) = default;
};

struct Date
{
    double daysSince1899_12_30 = 0;
    friend bool operator==(Date, Date) = default;
};

struct Error
{
    HRESULT result = S_OK;
    friend bool operator==(Error, Error) = default;
};

} // namespace VariantValue

/// Holds a value of any of these types. Only its sender and its receiver know which.
using Variant = std::variant<std::monostate, Text, bool, std::int8_t, std::uint8_t, std::int16_t, std::uint16_t,
                             std::int32_t, std::uint32_t, std::int64_t, std::uint64_t, float, double,
                             VariantValue::Null, VariantValue::Currency, VariantValue::Date, VariantValue::Error>;

// These throw a `ComError` when they fail: DISP_E_TYPEMISMATCH when the type can't be converted, DISP_E_OVERFLOW when
// the value is out of range.

/// Returns an empty text for an empty value, and "-1" or "0" for a truth value.
Text ToText(const Variant& value);

/// Reads the text of a calendar date, "2024-03-09".
std::chrono::year_month_day ToDate(const Variant& value);

/// The whole text must be a number. Reals can't be converted to integers.
template <typename Number>
Number ToNumber(const Variant& value)
{
    const auto convert = [](const auto& held) -> Number {
        using Held = std::remove_cvref_t<decltype(held)>;
        if constexpr (std::same_as<Held, std::monostate>) {
            return 0;
        } else if constexpr (std::same_as<Held, Text>) {
            const auto number = ParseNumber<Number>(held);
            if (!number)
                throw ComError(number.error == std::errc::result_out_of_range ? DISP_E_OVERFLOW : DISP_E_TYPEMISMATCH);
            return number.value;
        } else if constexpr (std::same_as<Held, bool>) {
            return held ? 1 : 0;
        } else if constexpr (std::integral<Held> && std::integral<Number>) {
            if (!std::in_range<Number>(held))
                throw ComError(DISP_E_OVERFLOW);
            return static_cast<Number>(held);
        } else if constexpr (std::is_arithmetic_v<Held> && std::floating_point<Number>) {
            return static_cast<Number>(held);
        } else {
            throw ComError(DISP_E_TYPEMISMATCH);
        }
    };
    return std::visit(convert, value);
}
