/*
 * Decides which texts are numbers and applies this to a text field. NumberShape tests a text
 * against the pattern of the edit format if there is one, and otherwise against the characters and
 * length that the value type allows. The field asks it for typed characters, where unfinished
 * numbers pass too, and again for the whole entry in FindInvalidValue. An answer updates the shape
 * before its value reaches the base class, so a new value meets the new rules.
 */
#include "ui/common/controls/NumericControl.h"

#include "platform/text/Numbers.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIController.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QRegularExpression>
#include <algorithm>

namespace {

bool IsDigit(char16_t character)
{
    return character >= u'0' && character <= u'9';
}

std::u16string Trim(std::u16string_view text)
{
    return FromQt(ToQt(text).trimmed());
}

} // namespace

void NumberShape::SetValueType(std::u16string_view name)
{
    struct Row
    {
        std::u16string_view name;
        Type type;
        std::size_t longestText;
    };
    // The lengths count characters, including the minus sign: "-128" takes 4 and "-8388608" takes
    // 8.
    static constexpr Row rows[] = {{u"EUInt8", Type::Unsigned, 3},  {u"EUInt16", Type::Unsigned, 5},
                                   {u"EUInt24", Type::Unsigned, 8}, {u"EUInt32", Type::Unsigned, 10},
                                   {u"EInt8", Type::Signed, 4},     {u"EInt16", Type::Signed, 6},
                                   {u"EInt24", Type::Signed, 8},    {u"EInt32", Type::Signed, 11},
                                   {u"EFloat", Type::Floating, 40}, {u"EDouble", Type::Floating, 310}};
    const auto row = std::ranges::find(rows, name, &Row::name);
    if (row == std::end(rows))
        return;
    m_type = row->type;
    m_longestText = row->longestText;
}

void NumberShape::SetEditFormat(std::u16string_view format)
{
    static const QRegularExpression pattern(QStringLiteral("^%(\\d*)(?:\\.(\\d+))?([fdxX])$"));
    const QRegularExpressionMatch match = pattern.match(ToQt(format));
    // A precision is accepted only with f. "%6.2f" sets 6 and 2, while "%6.2d" is refused before
    // any member changes, so the earlier format stays.
    if (!match.hasMatch() || (match.captured(3) != u"f" && match.hasCaptured(2)))
        return;
    if (!match.captured(1).isEmpty())
        m_digits = CConversions::to_uint(FromQt(match.captured(1)));
    if (match.hasCaptured(2))
        m_fractionDigits = CConversions::to_uint(FromQt(match.captured(2)));
    m_format = match.captured(3) == u"f"   ? Format::Floating
               : match.captured(3) == u"d" ? Format::Decimal
                                           : Format::Hexadecimal;
}

bool NumberShape::AcceptsByType(std::u16string_view text) const
{
    if (text.size() > m_longestText)
        return false;
    // The validator checks floating-point numbers.
    if (m_type == Type::Floating)
        return std::ranges::any_of(text, IsDigit);
    // The sign has already counted towards the length. A lone "-" leaves an empty text, which is
    // refused below.
    if (m_type == Type::Signed && text.starts_with(u'-'))
        text.remove_prefix(1);
    return m_type == Type::None || (!text.empty() && std::ranges::all_of(text, IsDigit));
}

bool NumberShape::Accepts(std::u16string_view text) const
{
    static const QRegularExpression floating(QStringLiteral("^-?(\\d*)(?:\\.(\\d*))?(?:[eE]-?\\d{0,2})?$"));
    static const QRegularExpression decimal(QStringLiteral("^-?(\\d+)$"));
    static const QRegularExpression hexadecimal(QStringLiteral("^([0-9A-Fa-f]+)$"));
    if (m_format == Format::None)
        return AcceptsByType(text);
    const QRegularExpression& pattern = m_format == Format::Floating  ? floating
                                        : m_format == Format::Decimal ? decimal
                                                                      : hexadecimal;
    const QRegularExpressionMatch match = pattern.match(ToQt(text));
    const auto fits = [&](int group, std::uint32_t limit) {
        // Group 1 holds the digits before the point, without the sign, and group 2 those after it.
        // With "%3.1f", "-123.4" fits, but "1234" and "1.25" don't.
        return limit == 0 || match.capturedLength(group) <= static_cast<qsizetype>(limit);
    };
    return match.hasMatch() && fits(1, m_digits) && (m_format != Format::Floating || fits(2, m_fractionDigits));
}

bool NumberShape::AcceptsTyped(std::u16string_view before, std::u16string_view text, char16_t character) const
{
    const bool isFloating = m_type == Type::Floating;
    const bool hasExponent = before.find_first_of(u"eE") != std::u16string_view::npos;
    // Without an edit format, Accepts refuses a lone "-" for lack of a digit. It has to pass here,
    // or a negative number couldn't be typed from its start.
    if (character == u'-' && before.empty() && (isFloating || m_type == Type::Signed))
        return true;
    // An exponent letter, and below it the minus sign, passes before its digits are there, as in
    // "1e-" on the way to "1e-5".
    if (isFloating && !hasExponent && (character == u'e' || character == u'E'))
        return true;
    if (isFloating && character == u'-' && (before.ends_with(u'e') || before.ends_with(u'E')))
        return true;
    return Accepts(text);
}

CFdtNumericControl::CFdtNumericControl(const ControlDescription& description, IApplicationView& view,
                                       IUIController* controller, const RowGeometry& geometry)
    : CFdtTextControl(description, view, controller, geometry)
{
    m_shape.SetEditFormat(description.element.GetAttribute(Ui::Attribute::EditFormat));
    GetField().setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    // The rule needs the text both before and after the key, so the character is inserted into a
    // copy.
    GetField().SetCharacterRule([this](const QString& text, qsizetype position, QChar character) {
        return m_shape.AcceptsTyped(FromQt(text), FromQt(QString(text).insert(position, character)),
                                    character.unicode());
    });
    GetField().installEventFilter(this);
}

bool CFdtNumericControl::eventFilter(QObject* object, QEvent* event)
{
    // Many users type a comma as the decimal point. Dropping it would turn "12,5" into 125.
    if (event->type() == QEvent::KeyPress && m_shape.IsFloating()) {
        const auto& key = *static_cast<const QKeyEvent*>(event);
        if (key.text() == u",") {
            // The point goes through this filter again, but its text is no longer a comma, so it
            // moves on to the field. Returning true then drops the comma itself.
            QKeyEvent point(QEvent::KeyPress, Qt::Key_Period, key.modifiers(), QStringLiteral("."));
            QCoreApplication::sendEvent(object, &point);
            return true;
        }
    }
    return CFdtTextControl::eventFilter(object, event);
}

void CFdtNumericControl::ApplyData(const ControlData& answer)
{
    if (answer.valueType)
        m_shape.SetValueType(*answer.valueType);
    if (answer.editFormat)
        m_shape.SetEditFormat(*answer.editFormat);
    // Spaces around the value would fail the patterns and count towards the length. The answer is
    // const, so a copy is trimmed.
    ControlData trimmed = answer;
    if (trimmed.value)
        trimmed.value = Trim(*trimmed.value);
    CFdtTextControl::ApplyData(trimmed);
}

std::optional<std::u16string> CFdtNumericControl::FindInvalidValue() const
{
    if (std::optional<std::u16string> error = CFdtTextControl::FindInvalidValue())
        return error;
    // An empty field is valid as long as the core has sent no value.
    const bool isStillEmpty = GetShownValue().empty() && Trim(GetToldValue()).empty();
    // Without a controller there is no source for the error text, so the entry counts as valid.
    if (m_shape.Accepts(GetShownValue()) || !GetController() || isStillEmpty)
        return std::nullopt;
    return GetController()->GetTextResource().GetText(TextKey{u"VALIDATION_ERROR_NOTMATCH_EDITFORMAT"});
}

std::u16string CFdtNumericControl::GetEnteredValue() const
{
    if (!m_shape.IsHexadecimal())
        return GetShownValue();
    // The entry "1F" is read as 31. One that doesn't fit into 32 bits, such as "100000000", can't
    // be read and becomes an empty text.
    const ParsedNumber<std::uint32_t> number = ParseNumber<std::uint32_t>(GetShownValue(), 16);
    return number ? PrintNumber(number.value) : std::u16string();
}
