#include "device_model/NumericParameter.h"

#include "platform/text/Format.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <cmath>

namespace {

/// A typed value is divided by the scale, so it may be slightly off. The tolerance is in raw units.
constexpr double tolerance = 0.00001;

bool Holds(const CNumericRange& range, double value)
{
    return (!range.HasMinimum() || value >= range.minimum - tolerance) &&
           (!range.HasMaximum() || value <= range.maximum + tolerance);
}

/// Cuts off the fraction.
std::int64_t ToInteger(double value)
{
    constexpr double limit = 9e18;
    return static_cast<std::int64_t>(std::clamp(value, -limit, limit));
}

std::u16string GetInvalidFormatText()
{
    return GetLanguageText(TextKey{u"EDMERROR_INVALID_NUMBER_FORMAT"}).ToString();
}

} // namespace

CNumericParameter::CNumericParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
    : CPrimitiveParameter(memory, definition), m_range(&definition.attributes.range)
{
}

std::u16string CNumericParameter::PrintValue(ImageView view) const
{
    const double rawValue = GetValueWrapper().GetDouble(view);
    if (std::isnan(rawValue))
        return u"-/-";
    if (std::isinf(rawValue))
        return rawValue > 0 ? u">>>" : u"<<<";
    return FormatValue(ToEngineeringValue(rawValue));
}

std::optional<std::u16string> CNumericParameter::SetFromEngineeringValue(std::u16string_view text)
{
    double rawValue = 0;
    try {
        rawValue = CConversions::to_double(text) / GetAttributes().scale - GetAttributes().offset;
    } catch (const std::exception&) {
        m_hasInvalidText = true;
        return GetInvalidFormatText();
    }

    m_hasInvalidText = false;
    if (GetValueWrapper().SetNumber(rawValue) && IsInRange(rawValue))
        return std::nullopt;
    return GetOutOfRangeText();
}

void CNumericParameter::ApplyDefaultValue()
{
    GetValueWrapper().SetNumber(GetAttributes().defaultValue.value_or(0));
}

std::optional<std::u16string> CNumericParameter::CheckValue() const
{
    if (m_hasInvalidText)
        return GetInvalidFormatText();

    const double rawValue = GetValueWrapper().GetDouble();
    const bool isNumber = !std::isnan(rawValue) && (GetTypeCode() != EValueType::Float || std::isfinite(rawValue));
    if (!isNumber || !IsInRange(rawValue))
        return GetOutOfRangeText();
    return ValidateValue();
}

std::u16string CNumericParameter::GetDisplayFormat() const
{
    const ValueClass valueClass = GetValueWrapper().GetType().valueClass;
    if (GetAttributes().format.empty() && valueClass != ValueClass::Floating)
        return valueClass == ValueClass::Signed ? u"%d" : u"%u";
    return CStringUtilities::ToLower(GetAttributes().format);
}

void CNumericParameter::SetRange(const CNumericRange& range)
{
    m_range = &range;
    NotifyDescriptionChanged();
}

bool CNumericParameter::IsInRange(double rawValue) const
{
    for (const CNumericRange* range = m_range; range; range = range->next) {
        if (Holds(*range, rawValue))
            return true;
    }
    return false;
}

bool CNumericParameter::IsTypeLimitRange() const
{
    const ValueTypeInfo& type = GetValueWrapper().GetType();
    const CNumericRange& range = GetRange();
    return !range.next && (!range.HasMinimum() || range.minimum == type.minimum) &&
           (!range.HasMaximum() || range.maximum == type.maximum);
}

std::u16string CNumericParameter::GetMinimumText(const CNumericRange& range) const
{
    return range.HasMinimum() ? FormatValue(ToEngineeringValue(range.minimum))
                              : GetTypeLimitText(GetValueWrapper().GetType().minimum);
}

std::u16string CNumericParameter::GetMaximumText(const CNumericRange& range) const
{
    return range.HasMaximum() ? FormatValue(ToEngineeringValue(range.maximum))
                              : GetTypeLimitText(GetValueWrapper().GetType().maximum);
}

double CNumericParameter::ToEngineeringValue(double rawValue) const
{
    return GetAttributes().scale * (rawValue + GetAttributes().offset);
}

std::u16string CNumericParameter::GetTypeLimitText(double limit) const
{
    const double value = ToEngineeringValue(limit);
    return value == limit ? CConversions::double_to_string(limit) : FormatValue(value);
}

std::u16string CNumericParameter::FormatValue(double value) const
{
    const std::u16string format = GetDisplayFormat();
    if (format.empty()) {
        const std::u16string text = Format(std::abs(value) > 1e9 ? u"%G" : u"%01.2f", value);
        return text == u"-0.00" ? u"0.00" : text;
    }
    const bool showsFraction = format.find_first_of(u"fg", 1) != std::u16string::npos;
    return showsFraction ? Format(format, value) : Format(format, ToInteger(value));
}

std::u16string CNumericParameter::GetOutOfRangeText() const
{
    // Some formats pad with blanks, so that values line up.
    return Format(GetLanguageText(TextKey{u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE_FORMATTED"}),
                  CStringUtilities::Trim(GetMinimumText()), CStringUtilities::Trim(GetMaximumText()));
}
