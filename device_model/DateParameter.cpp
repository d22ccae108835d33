#include "device_model/DateParameter.h"

#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "runtime/LanguageSupport.h"

#include <array>
#include <stdexcept>

namespace {

/// Takes the digits up to the separator. Returns -1 when there are none, or too many.
int TakeNumber(std::u16string_view& text, std::size_t maximumDigits)
{
    const std::size_t end = std::min(text.find(u'-'), text.size());
    const auto number = ParseNumber<std::uint16_t>(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    return number && end <= maximumDigits ? number.value : -1;
}

} // namespace

CDateParameter::CDateParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CPrimitiveParameter(memory, definition)
{
}

/// Describes one byte of the value.
struct CDateParameter::Field
{
    std::size_t offset;
    int first;
    int last;
    TextKey error;
    /// This is the number that the byte 0 stands for.
    int base = 0;

    bool Holds(int value) const { return value >= first && value <= last; }
    int Read(const ValueBytes& date) const { return date.data()[offset] + base; }
};

constexpr CDateParameter::Field CDateParameter::Day = {0, 1, 31,
                                                       TextKey{u"DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"}};
constexpr CDateParameter::Field CDateParameter::Month = {1, 1, 12, TextKey{u"DATETIME_PARAMETER_INVALID_FORMAT_MONTH"}};
constexpr CDateParameter::Field CDateParameter::Year = {2, 1900, 2155,
                                                        TextKey{u"DATETIME_PARAMETER_INVALID_FORMAT_YEAR"}, 1900};

int CDateParameter::Get(const Field& field) const
{
    return field.Read(GetValueWrapper().GetBytes(ImageView::Working));
}

void CDateParameter::Set(const Field& field, int value)
{
    if (!field.Holds(value))
        throw std::range_error(ToUtf8(GetLanguageText(field.error)));
    ValueBytes bytes = GetValueWrapper().GetBytes(ImageView::Working);
    bytes.data()[field.offset] = static_cast<std::uint8_t>(value - field.base);
    GetValueWrapper().EditBytes(bytes);
}

std::u16string CDateParameter::PrintValue(ImageView view) const
{
    const ValueBytes date = GetValueWrapper().GetBytes(view);
    return Format(u"%04d-%02d-%02d", Year.Read(date), Month.Read(date), Day.Read(date));
}

std::optional<std::u16string> CDateParameter::SetFromEngineeringValue(std::u16string_view text)
{
    const int year = TakeNumber(text, 4);
    const int month = TakeNumber(text, 2);
    const int day = TakeNumber(text, 2);
    // The device accepts the 31st of any month, so this does, too.
    if (!text.empty() || !Year.Holds(year) || !Month.Holds(month) || !Day.Holds(day))
        return GetLanguageText(TextKey{u"DATEPARAMETER_INVALID_DATE_FORMAT"}).ToString();

    const std::array bytes{static_cast<std::uint8_t>(day), static_cast<std::uint8_t>(month),
                           static_cast<std::uint8_t>(year - Year.base)};
    GetValueWrapper().EditBytes(bytes);
    return std::nullopt;
}

void CDateParameter::ApplyDefaultValue()
{
    SetFromEngineeringValue(u"2000-01-01");
}
