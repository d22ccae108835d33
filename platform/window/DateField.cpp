#include "platform/window/DateField.h"

#include <QKeyEvent>
#include <QLineEdit>

DateField::DateField(QWidget* parent) : QDateEdit(parent)
{
    setDisplayFormat("yyyy-MM-dd");
    lineEdit()->installEventFilter(this);
}

void DateField::SetKnown(bool isKnown)
{
    m_isKnown = isKnown;
    if (!hasFocus())
        RewriteText(); // The user sees the date anyway while he is in the field, and may be typing.
}

QString DateField::textFromDateTime(const QDateTime& dateTime) const
{
    return m_isKnown || hasFocus() ? QDateEdit::textFromDateTime(dateTime) : QString();
}

void DateField::RewriteText()
{
    setDateTime(dateTime());
}

void DateField::focusInEvent(QFocusEvent* event)
{
    RewriteText();
    QDateEdit::focusInEvent(event);
    if (event->reason() == Qt::BacktabFocusReason)
        setSelectedSection(YearSection); // where a typed date begins
}

void DateField::focusOutEvent(QFocusEvent* event)
{
    QDateEdit::focusOutEvent(event);
    RewriteText();
}

/// A click selects the year, month or day, so that the next keys replace it.
bool DateField::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::MouseButtonRelease && !lineEdit()->hasSelectedText())
        setSelectedSection(currentSection());
    return QDateEdit::eventFilter(watched, event);
}

void DateField::keyPressEvent(QKeyEvent* event)
{
    const QString selected = lineEdit()->selectedText();
    const bool isText = !event->text().isEmpty() && event->text().front().isPrint();
    if (isText && selected == text())
        setSelectedSection(YearSection);
    // After the last digit of a part, the next part is already selected. A typed dash would skip it.
    else if (event->text() == "-" && selected == sectionText(currentSection()))
        return;
    QDateEdit::keyPressEvent(event);
}
