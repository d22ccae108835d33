#include "device_model/DateParameter.h"

#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "runtime/LanguageSupport.h"

#include <array>

namespace {

constexpr int FirstYear = 1900;

/// Takes the digits up to the separator; -1 when there are none, or too many.
int TakeNumber(std::u16string_view& text, std::size_t maximumDigits)
{
    const std::size_t end = std::min(text.find(u'-'), text.size());
    const auto number = ParseNumber<std::uint16_t>(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    return number && end <= maximumDigits ? number.value : -1;
}

bool IsBetween(int value, int first, int last)
{
    return value >= first && value <= last;
}

} // namespace

CDateParameter::CDateParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CPrimitiveParameter(memory, definition)
{
}

std::u16string CDateParameter::GetEngineeringValue() const
{
    const ValueBytes bytes = GetValueWrapper().GetBytes(ImageView::Working);
    const auto [day, month, year] = std::array{bytes.data()[0], bytes.data()[1], bytes.data()[2]};
    return Format(u"%04d-%02d-%02d", year + FirstYear, month, day);
}

std::optional<std::u16string> CDateParameter::SetFromEngineeringValue(std::u16string_view text)
{
    const int year = TakeNumber(text, 4) - FirstYear;
    const int month = TakeNumber(text, 2);
    const int day = TakeNumber(text, 2);
    // The device takes the 31st of any month, too.
    if (!text.empty() || !IsBetween(year, 0, 255) || !IsBetween(month, 1, 12) || !IsBetween(day, 1, 31))
        return GetLanguageText(TextKey{u"DATEPARAMETER_INVALID_DATE_FORMAT"}).ToString();

    const std::array bytes{static_cast<std::uint8_t>(day), static_cast<std::uint8_t>(month),
                           static_cast<std::uint8_t>(year)};
    GetValueWrapper().EditBytes(bytes);
    return std::nullopt;
}

void CDateParameter::ApplyDefaultValue()
{
    SetFromEngineeringValue(u"2000-01-01");
}
