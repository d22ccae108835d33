#include "ui/common/controls/DatePickerControl.h"

#include "platform/window/DateField.h"
#include "platform/window/FieldInput.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/UIController.h"

#include <QCalendarWidget>
#include <QLineEdit>
#include <QRegularExpression>

namespace {

/// Returns today when the text isn't a date, and 1 January 1900 when the day doesn't exist.
QDate ParseDate(std::u16string_view text)
{
    static const QRegularExpression pattern(QStringLiteral("^\\s*(\\d{1,4})-(\\d{1,2})-(\\d{1,2})"));
    const QRegularExpressionMatch match = pattern.match(ToQt(text));
    if (!match.hasMatch())
        return QDateTime::currentDateTimeUtc().date();
    const QDate date(match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt());
    return date.isValid() ? date : QDate(1900, 1, 1);
}

} // namespace

CFdtDatePickerControl::CFdtDatePickerControl(const ControlDescription& description, IApplicationView& view,
                                             IUIController* controller)
    : CValueControl(description, view, controller, {.field = description.ChooseSize(usualField)})
    , m_picker(new DateField(this))
{
    m_picker->setCalendarPopup(true);
    LeaveWheelToPage(*m_picker);
    OnInputEnd(*m_picker, [this] {
        m_picker->interpretText(); // Qt does so only later, and a day with one digit would be lost.
        Commit();
    });
    const auto begin = [this] {
        if (AreEventsBlocked())
            return;
        m_picker->SetKnown(true);
        BeginEntry();
    };
    // An empty field starts from today, and today can be entered, too.
    const auto beginIfEmpty = [this, begin] {
        if (GetToldValue().empty())
            begin();
    };
    connect(m_picker, &QDateEdit::dateChanged, this, begin);
    connect(m_picker->findChild<QLineEdit*>(), &QLineEdit::textEdited, this, beginIfEmpty);
    // A date from the calendar counts at once, a typed date when the user leaves the field.
    connect(m_picker->calendarWidget(), &QCalendarWidget::clicked, this, [this, beginIfEmpty] {
        beginIfEmpty();
        Commit();
    });
    SetField(*m_picker);
}

void CFdtDatePickerControl::ApplyData(const ControlData& answer)
{
    m_validator = GetController() ? CreateValidator(answer.validator, GetController()->GetTextResource()) : nullptr;
    ApplyAvailable(answer);
    if (answer.value)
        ApplyValue(*answer.value);
    ApplySemanticError(answer);
    ApplyEnabled(answer);
    ApplyToolTip(answer);
    ApplyLabel(answer);
    ApplyModified(answer);
}

void CFdtDatePickerControl::ShowValue(const std::u16string& date)
{
    m_picker->setDate(ParseDate(date));
    m_picker->SetKnown(!date.empty());
}

std::u16string CFdtDatePickerControl::GetShownValue() const
{
    return FromQt(m_picker->date().toString(m_picker->displayFormat()));
}

std::optional<std::u16string> CFdtDatePickerControl::FindInvalidValue() const
{
    return m_validator ? m_validator->FindError(GetShownValue()) : std::nullopt;
}

void CFdtDatePickerControl::SetFieldEditable(bool isEditable)
{
    m_picker->setReadOnly(!isEditable);
    m_picker->setCalendarPopup(isEditable);
    m_picker->setButtonSymbols(isEditable ? QDateEdit::UpDownArrows : QDateEdit::NoButtons);
}

void CFdtDatePickerControl::Commit()
{
    if (!IsEntering())
        return;
    CValueEvent event(GetValueSource(), GetShownValue(), !FindInvalidValue());
    Raise(event);
}
