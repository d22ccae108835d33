#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

/// Holds one argument of `Format`. It knows its type, so a wrong format in a language file does no harm.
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

    /// Returns how many bytes the integer had. A negative one is then printed with as many digits: "%02X" of int8 -1 is
    /// "FF".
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

/// Fills in placeholders like those of `printf`: d i u x X f g G s and %%, with the flags "-" and "0", a width, and a
/// precision for reals and texts. Letters for the length (h l I64) are skipped.
///
/// Numbers always have a decimal point. A placeholder whose argument is missing or has the wrong type stays in the text
/// as it is written. The argument is skipped then.
std::u16string FormatText(std::u16string_view format, std::initializer_list<FormatArgument> arguments);

template <typename... Arguments>
std::u16string Format(std::u16string_view format, const Arguments&... arguments)
{
    return FormatText(format, {FormatArgument(arguments)...});
}
