#include "platform/text/Format.h"

#include "platform/text/Characters.h"
#include "platform/text/Numbers.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

/// No real text needs more than this. A larger width comes from a broken format and would only waste memory.
constexpr int largestSize = 512;

struct Placeholder
{
    bool isLeftAligned = false;
    bool hasLeadingZeros = false;
    int width = 0;
    std::optional<int> precision;
    /// This letter ends the placeholder. It is 0 when the format ends too early.
    char16_t conversion = 0;
};

bool Skip(std::u16string_view& format, std::u16string_view letters)
{
    if (!format.starts_with(letters))
        return false;
    format.remove_prefix(letters.size());
    return true;
}

int TakeSize(std::u16string_view& format)
{
    int size = 0;
    for (; !format.empty() && IsDigit(format[0]); format.remove_prefix(1))
        size = std::min(size * 10 + (format[0] - u'0'), largestSize + 1);
    return size;
}

Placeholder TakePlaceholder(std::u16string_view& format)
{
    Placeholder placeholder;
    Skip(format, u"%");
    placeholder.isLeftAligned = Skip(format, u"-");
    placeholder.hasLeadingZeros = Skip(format, u"0");
    placeholder.width = TakeSize(format);
    if (Skip(format, u"."))
        placeholder.precision = TakeSize(format);
    while (Skip(format, u"l") || Skip(format, u"h") || Skip(format, u"I64"))
        continue;
    if (!format.empty()) {
        placeholder.conversion = format[0];
        format.remove_prefix(1);
    }
    return placeholder;
}

bool IsConversion(char16_t letter)
{
    return std::u16string_view(u"diuxXfgGs").find(letter) != std::u16string_view::npos;
}

std::u16string ToUpper(std::u16string digits)
{
    std::ranges::transform(digits, digits.begin(), ToAsciiUpper);
    return digits;
}

/// Prints an argument as the placeholder's letter demands. Returns nothing when the two don't match.
class ArgumentPrinter
{
public:
    ArgumentPrinter(const Placeholder& placeholder, unsigned integerSize)
        : m_placeholder(placeholder), m_integerSize(integerSize)
    {
    }

    std::optional<std::u16string> operator()(std::int64_t value) const
    {
        if (m_placeholder.conversion == u'd' || m_placeholder.conversion == u'i')
            return PrintNumber(value);
        const std::uint64_t allBits = ~std::uint64_t(0) >> (64 - 8 * m_integerSize);
        return (*this)(static_cast<std::uint64_t>(value) & allBits);
    }

    std::optional<std::u16string> operator()(std::uint64_t value) const
    {
        switch (m_placeholder.conversion) {
        case u'd':
        case u'i':
        case u'u':
            return PrintNumber(value);
        case u'x':
            return PrintNumber(value, 16);
        case u'X':
            return ToUpper(PrintNumber(value, 16));
        default:
            return std::nullopt;
        }
    }

    std::optional<std::u16string> operator()(double value) const
    {
        const int precision = m_placeholder.precision.value_or(6);
        switch (m_placeholder.conversion) {
        case u'f':
            return PrintNumber(value, std::chars_format::fixed, precision);
        case u'g':
            return PrintNumber(value, std::chars_format::general, precision);
        case u'G':
            return ToUpper(PrintNumber(value, std::chars_format::general, precision));
        default:
            return std::nullopt;
        }
    }

    std::optional<std::u16string> operator()(std::u16string_view value) const
    {
        if (m_placeholder.conversion != u's')
            return std::nullopt;
        return std::u16string(value.substr(0, m_placeholder.precision.value_or(value.size())));
    }

private:
    const Placeholder& m_placeholder;
    unsigned m_integerSize;
};

bool IsFinite(const FormatArgument& argument)
{
    const auto* real = std::get_if<double>(&argument.Get());
    return !real || std::isfinite(*real);
}

std::u16string Pad(std::u16string text, const Placeholder& placeholder, bool isNumber)
{
    const std::size_t width = placeholder.width;
    if (text.size() >= width)
        return text;

    const std::size_t missing = width - text.size();
    if (placeholder.isLeftAligned)
        return text.append(missing, u' ');
    if (!placeholder.hasLeadingZeros || !isNumber)
        return text.insert(0, missing, u' ');
    return text.insert(text.starts_with(u'-') ? 1 : 0, missing, u'0');
}

std::optional<std::u16string> Fill(const Placeholder& placeholder, const FormatArgument& argument)
{
    if (placeholder.width > largestSize || placeholder.precision > largestSize)
        return std::nullopt;
    auto text = std::visit(ArgumentPrinter(placeholder, argument.Width()), argument.Get());
    if (!text)
        return std::nullopt;
    return Pad(std::move(*text), placeholder, placeholder.conversion != u's' && IsFinite(argument));
}

} // namespace

std::u16string FormatText(std::u16string_view format, std::initializer_list<FormatArgument> arguments)
{
    std::u16string result;
    const FormatArgument* argument = arguments.begin();
    while (true) {
        const std::size_t start = std::min(format.find(u'%'), format.size());
        result.append(format.substr(0, start));
        format.remove_prefix(start);
        if (format.empty())
            return result;
        if (Skip(format, u"%%")) {
            result += u'%';
            continue;
        }

        std::u16string_view rest = format;
        const Placeholder placeholder = TakePlaceholder(rest);
        std::optional<std::u16string> text;
        if (IsConversion(placeholder.conversion) && argument != arguments.end())
            text = Fill(placeholder, *argument++);
        if (text)
            result.append(*text);
        else
            result += u'%';
        format = text ? rest : format.substr(1);
    }
}
