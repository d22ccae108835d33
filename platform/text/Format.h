#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

/// One argument of `Format`; it knows its type, so that a format from a language file can do no harm.
class FormatArgument
{
public:
    template <std::integral Integer>
    FormatArgument(Integer value) : m_value(Widen(value)), m_width(sizeof(Integer))
    {
    }
    FormatArgument(double value) : m_value(value) {}
    template <std::convertible_to<std::u16string_view> Characters>
    FormatArgument(const Characters& value) : m_value(std::u16string_view(value))
    {
    }

    using Value = std::variant<std::int64_t, std::uint64_t, double, std::u16string_view>;
    const Value& Get() const { return m_value; }

    /// How many bytes the integer had, so that a negative one prints as wide as it was: "%02X" of int8 -1 is "FF".
    unsigned Width() const { return m_width; }

private:
    template <std::integral Integer>
    static Value Widen(Integer value)
    {
        if constexpr (std::is_signed_v<Integer>)
            return static_cast<std::int64_t>(value);
        else
            return static_cast<std::uint64_t>(value);
    }

    Value m_value;
    unsigned m_width = 8;
};

/// Fills the placeholders that `printf` knows: d i u x X f g G s and %%, with the flags "-" and "0", a width, and a
/// precision for reals and texts. Letters for the length (h l I64) are skipped.
///
/// Numbers have a decimal point whatever the process locale is. A placeholder without an argument of a fitting
/// kind stays in the text as it is written; the argument in its place is used up.
std::u16string FormatText(std::u16string_view format, std::initializer_list<FormatArgument> arguments);

template <typename... Arguments>
std::u16string Format(std::u16string_view format, const Arguments&... arguments)
{
    return FormatText(format, {FormatArgument(arguments)...});
}
