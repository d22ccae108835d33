#include "platform/xml/ValueType.h"

#include "platform/com/ComError.h"
#include "platform/text/Characters.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <utility>

namespace Xml {

namespace {

bool IsHexDigit(char16_t c)
{
    return IsDigit(c) || (c >= u'a' && c <= u'f') || (c >= u'A' && c <= u'F');
}

template <typename Number>
bool IsNumber(std::u16string_view text)
{
    if (text.starts_with(u'+') && !text.starts_with(u"+-"))
        text.remove_prefix(1);
    return static_cast<bool>(ParseNumber<Number>(text));
}

bool IsBoolean(std::u16string_view text)
{
    return text == u"0" || text == u"1" || text == u"true" || text == u"false";
}

/// An empty text is accepted, too, as a blank has been trimmed away.
bool IsCharacter(std::u16string_view text)
{
    const bool isPair = text.size() == 2 && IsHighSurrogate(text[0]);
    return text.size() <= 1 || isPair;
}

bool IsHex(std::u16string_view text)
{
    return std::ranges::all_of(text, IsHexDigit);
}

bool IsBase64(std::u16string_view text)
{
    return std::ranges::all_of(text, [](char16_t c) {
        return IsDigit(c) || IsAsciiLetter(c) || c == u'+' || c == u'/' || c == u'=' || IsWhiteSpace(c);
    });
}

bool IsUuid(std::u16string_view text)
{
    const auto hyphens = std::ranges::count(text, u'-');
    return text.size() - static_cast<std::size_t>(hyphens) == 32 &&
           std::ranges::all_of(text, [](char16_t c) { return c == u'-' || IsHexDigit(c); });
}

bool IsToken(std::u16string_view text)
{
    return !text.empty() && text.find_first_of(WhiteSpace) == std::u16string_view::npos;
}

bool IsNotEmpty(std::u16string_view text)
{
    return !text.empty();
}

/// Removes the pattern from the beginning of the text, or returns false. A 0 in the pattern stands for any digit.
bool TakePattern(std::u16string_view& text, std::u16string_view pattern)
{
    const auto matches = [](char16_t c, char16_t wanted) { return wanted == u'0' ? IsDigit(c) : c == wanted; };
    if (text.size() < pattern.size() || !std::ranges::equal(text.substr(0, pattern.size()), pattern, matches))
        return false;
    text.remove_prefix(pattern.size());
    return true;
}

unsigned NumberAt(std::u16string_view text, std::size_t start, std::size_t count)
{
    return ParseNumber<unsigned>(text.substr(start, count)).value;
}

bool TakeDate(std::u16string_view& text)
{
    const auto date = text;
    return TakePattern(text, u"0000-00-00") &&
           std::chrono::year_month_day(std::chrono::year(static_cast<int>(NumberAt(date, 0, 4))),
                                       std::chrono::month(NumberAt(date, 5, 2)), std::chrono::day(NumberAt(date, 8, 2)))
               .ok();
}

bool TakeTime(std::u16string_view& text)
{
    const auto time = text;
    if (!TakePattern(text, u"00:00:00") || NumberAt(time, 0, 2) > 23 || NumberAt(time, 3, 2) > 59 ||
        NumberAt(time, 6, 2) > 59)
        return false;
    if (TakePattern(text, u".0"))
        text.remove_prefix(std::min(text.find_first_not_of(u"0123456789"), text.size()));
    return true;
}

void TakeZone(std::u16string_view& text)
{
    if (!TakePattern(text, u"Z") && !TakePattern(text, u"+00:00"))
        TakePattern(text, u"-00:00");
}

bool IsDate(std::u16string_view text)
{
    return TakeDate(text) && text.empty();
}

bool IsTime(std::u16string_view text)
{
    return TakeTime(text) && text.empty();
}

bool IsTimeWithZone(std::u16string_view text)
{
    if (!TakeTime(text))
        return false;
    TakeZone(text);
    return text.empty();
}

bool IsDateTime(std::u16string_view text)
{
    return TakeDate(text) && (text.empty() || (TakePattern(text, u"T") && IsTime(text)));
}

bool IsDateTimeWithZone(std::u16string_view text)
{
    return TakeDate(text) && (text.empty() || (TakePattern(text, u"T") && IsTimeWithZone(text)));
}

constexpr struct
{
    std::u16string_view name;
    /// A null pointer accepts any text.
    bool (*accepts)(std::u16string_view);
} types[] = {
    {u"string", nullptr},
    {u"uri", nullptr},
    {u"entity", IsToken},
    {u"entities", IsNotEmpty},
    {u"id", IsToken},
    {u"idref", IsToken},
    {u"idrefs", IsNotEmpty},
    {u"nmtoken", IsToken},
    {u"nmtokens", IsNotEmpty},
    {u"notation", IsToken},
    {u"boolean", IsBoolean},
    {u"char", IsCharacter},
    {u"int", IsNumber<std::int64_t>},
    {u"i1", IsNumber<std::int8_t>},
    {u"i2", IsNumber<std::int16_t>},
    {u"i4", IsNumber<std::int32_t>},
    {u"i8", IsNumber<std::int64_t>},
    {u"ui1", IsNumber<std::uint8_t>},
    {u"ui2", IsNumber<std::uint16_t>},
    {u"ui4", IsNumber<std::uint32_t>},
    {u"ui8", IsNumber<std::uint64_t>},
    {u"number", IsNumber<double>},
    {u"float", IsNumber<double>},
    {u"fixed.14.4", IsNumber<double>},
    {u"r4", IsNumber<float>},
    {u"r8", IsNumber<double>},
    {u"date", IsDate},
    {u"time", IsTime},
    {u"time.tz", IsTimeWithZone},
    {u"dateTime", IsDateTime},
    {u"dateTime.tz", IsDateTimeWithZone},
    {u"uuid", IsUuid},
    {u"bin.hex", IsHex},
    {u"bin.base64", IsBase64},
};

} // namespace

ValueType::ValueType(std::u16string_view name, std::vector<std::u16string> words) : m_words(std::move(words))
{
    if (name == u"enumeration") {
        if (m_words.empty())
            throw ComError(E_FAIL, u"An enumeration has no values.");
        return;
    }
    const auto type = std::ranges::find(types, name, [](const auto& row) { return row.name; });
    if (type == std::end(types))
        throw ComError(E_FAIL, Format(u"There is no data type '%s'.", name));
    m_accepts = type->accepts;
    m_words.clear();
}

bool ValueType::Accepts(std::u16string_view text) const
{
    if (!m_words.empty())
        return std::ranges::find(m_words, text) != m_words.end();
    return !m_accepts || m_accepts(Trim(text));
}

} // namespace Xml
