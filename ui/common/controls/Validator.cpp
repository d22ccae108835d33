#include "ui/common/controls/Validator.h"

#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/TextResource.h"

#include <limits>

namespace {

// Ids of the error texts.
constexpr std::uint32_t outsideRange = 20;
constexpr std::uint32_t notWhole = 22;
constexpr std::uint32_t notFloating = 23;
constexpr std::uint32_t notDivisible = 24;

void ReplaceFirst(std::u16string& text, std::u16string_view placeholder, std::u16string_view value)
{
    if (const std::size_t position = text.find(placeholder); position != std::u16string::npos)
        text.replace(position, placeholder.size(), value);
}

std::u16string DescribeRange(const ITextResource& texts, std::u16string_view minimum, std::u16string_view maximum)
{
    std::u16string text = texts.GetTextById(outsideRange);
    ReplaceFirst(text, u"{min}", minimum);
    ReplaceFirst(text, u"{max}", maximum);
    return text;
}

/// Throws a standard exception when the text isn't a number of this type.
template <typename Number>
Number ParseWhole(std::u16string_view text, int radix)
{
    if constexpr (std::same_as<Number, std::uint32_t>) {
        return CConversions::to_ulong(text, radix);
    } else {
        constexpr std::u16string_view blanks = u"\t\n\r ";
        text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
        text = text.substr(0, text.find_last_not_of(blanks) + 1);
        if (text.starts_with(u'+') && !text.starts_with(u"+-"))
            text.remove_prefix(1);
        const ParsedNumber<Number> number = ParseNumber<Number>(text);
        if (!number)
            throw std::runtime_error("Input format is not valid");
        return number.value;
    }
}

/// Binary and hexadecimal limits show their radix by a prefix.
int RadixOfLimit(std::u16string_view text)
{
    if (text.starts_with(u"0x") || text.starts_with(u"0X"))
        return 16;
    return text.starts_with(u'0') && text.size() > 1 ? 8 : 10;
}

template <typename Number>
class TValidatorNumericRange : public IValidator
{
public:
    TValidatorNumericRange(const ValidatorDescription& description, int radix, const ITextResource& texts)
        : m_texts(texts), m_radix(radix)
    {
        if (!description.minimum.empty())
            m_minimum = ParseWhole<Number>(description.minimum, RadixOfLimit(description.minimum));
        if (!description.maximum.empty())
            m_maximum = ParseWhole<Number>(description.maximum, RadixOfLimit(description.maximum));
        if (!description.step.empty() && radix == 10)
            m_step = ParseWhole<Number>(description.step, radix);
    }

    std::optional<std::u16string> FindError(std::u16string_view text) const override
    {
        Number value;
        try {
            value = ParseWhole<Number>(text, m_radix);
        } catch (const std::exception&) {
            return m_texts.GetTextById(notWhole);
        }
        if (value < m_minimum || value > m_maximum)
            return DescribeRange(m_texts, PrintNumber(m_minimum), PrintNumber(m_maximum));
        if (m_step > 0 && value % m_step != 0) {
            std::u16string error = m_texts.GetTextById(notDivisible);
            ReplaceFirst(error, u"{step}", PrintNumber(m_step));
            return error;
        }
        return std::nullopt;
    }

private:
    const ITextResource& m_texts;
    const int m_radix;
    Number m_minimum = std::numeric_limits<Number>::min();
    Number m_maximum = std::numeric_limits<Number>::max();
    Number m_step = 0;
};

class CValidatorNumericRange_double : public IValidator
{
public:
    CValidatorNumericRange_double(const ValidatorDescription& description, const ITextResource& texts) : m_texts(texts)
    {
        if (!description.minimum.empty())
            m_minimum = CConversions::to_double(description.minimum);
        if (!description.maximum.empty())
            m_maximum = CConversions::to_double(description.maximum);
    }

    std::optional<std::u16string> FindError(std::u16string_view text) const override
    {
        constexpr double tolerance = 0.00001;
        double value;
        try {
            value = CConversions::to_double(text);
        } catch (const std::exception&) {
            return m_texts.GetTextById(notFloating);
        }
        if (m_minimum - value > tolerance || value - m_maximum > tolerance)
            return DescribeRange(m_texts, Format(u"%g", m_minimum), Format(u"%g", m_maximum));
        return std::nullopt;
    }

private:
    const ITextResource& m_texts;
    double m_minimum = -std::numeric_limits<double>::infinity();
    double m_maximum = std::numeric_limits<double>::infinity();
};

std::unique_ptr<IValidator> Create(const ValidatorDescription& description, const ITextResource& texts)
{
    const std::u16string& type = description.type;
    if (type == u"numericRange_double")
        return std::make_unique<CValidatorNumericRange_double>(description, texts);
    if (type == u"numericRange_Hexa" || type == u"numericRange_hex")
        return std::make_unique<TValidatorNumericRange<std::uint32_t>>(description, 16, texts);
    if (type == u"numericRange_bin" || (type == u"numericRange" && description.editFormat == u"%b"))
        return std::make_unique<TValidatorNumericRange<std::uint32_t>>(description, 2, texts);
    if (type != u"numericRange")
        return nullptr;
    if (description.valueType.starts_with(u"EUInt"))
        return std::make_unique<TValidatorNumericRange<std::uint64_t>>(description, 10, texts);
    return std::make_unique<TValidatorNumericRange<std::int64_t>>(description, 10, texts);
}

} // namespace

std::unique_ptr<IValidator> CreateValidator(const std::optional<ValidatorDescription>& description,
                                            const ITextResource& texts)
{
    try {
        return description ? Create(*description, texts) : nullptr;
    } catch (const std::exception&) {
        return nullptr;
    }
}
