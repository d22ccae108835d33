#include "platform/window/EditField.h"

#include "platform/window/FieldInput.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QValidator>
#include <algorithm>
#include <utility>

/// Checks the text after every change, however it was made. Qt undoes changes that the gate rejects.
class EditField::Gate : public QValidator
{
public:
    explicit Gate(EditField& field) : QValidator(&field), m_field(field) {}

    State validate(QString& text, int& cursor) const override
    {
        // Check only what the user enters. Text set by code can't be undone. Text restored by undo was checked before.
        if (!m_field.isUndoAvailable() || m_field.isRedoAvailable())
            return Acceptable;

        const QString after = text.mid(cursor);
        const qsizetype kept = std::min<qsizetype>(cursor, m_field.m_lastText.size() - after.size());
        const auto changed =
            std::mismatch(text.begin(), text.begin() + std::max<qsizetype>(kept, 0), m_field.m_lastText.begin());
        const QString before = text.left(changed.first - text.begin());
        QString entry = text.mid(before.size(), cursor - before.size());
        if (entry.isEmpty())
            return Acceptable;
        const QString raw = entry;
        if (!m_field.Admit(before, entry, after))
            return Invalid;
        if (entry == raw)
            return Acceptable;
        if (m_field.m_isTakingInput) {
            m_field.m_mendedEntry = entry; // `TakeInput` enters it
            return Invalid;
        }
        text = before + entry + after;
        cursor = static_cast<int>(before.size() + entry.size());
        return Acceptable;
    }

private:
    EditField& m_field;
};

EditField::EditField(QWidget* parent) : QLineEdit(parent)
{
    setValidator(new Gate(*this));
    connect(this, &QLineEdit::textChanged, this, [this](const QString& text) {
        m_lastText = text;
        if (!hasFocus())
            setCursorPosition(0); // a text that is too long shows its beginning
    });
}

bool EditField::Admit(const QString& before, QString& entry, const QString& after) const
{
    if (m_isTyping || m_checksPastedText) {
        for (qsizetype index = 0; index < entry.size(); ++index)
            if (!IsAllowed(before + entry.left(index) + after, before.size() + index, entry[index]))
                return false;
    }
    if (m_lengthLimit >= 0)
        entry.truncate(std::max<qsizetype>(m_lengthLimit - before.size() - after.size(), 0));
    if (m_isUpperCase)
        entry = entry.toUpper();
    return !entry.isEmpty();
}

bool EditField::IsAllowed(const QString& text, qsizetype position, QChar character) const
{
    return !m_rule || m_rule(text, position, character);
}

void EditField::TakeInput(bool isTyped, const std::function<void()>& takeInput)
{
    const QScopedValueRollback typing(m_isTyping, isTyped);
    {
        const QScopedValueRollback takingInput(m_isTakingInput, true);
        takeInput();
    }
    if (const QString entry = std::exchange(m_mendedEntry, {}); !entry.isEmpty())
        insert(entry);
}

void EditField::keyPressEvent(QKeyEvent* event)
{
    TakeInput(!event->matches(QKeySequence::Paste), [&] { QLineEdit::keyPressEvent(event); });
}

void EditField::inputMethodEvent(QInputMethodEvent* event)
{
    TakeInput(true, [&] { QLineEdit::inputMethodEvent(event); });
}

void EditField::focusOutEvent(QFocusEvent* event)
{
    // Qt keeps the selection only while the user looks at another window.
    QFocusEvent lookingAway(QEvent::FocusOut, Qt::ActiveWindowFocusReason);
    QLineEdit::focusOutEvent(IsLeftByUser(*this) ? event : &lookingAway);
}

void EditField::dropEvent(QDropEvent* event)
{
    setFocus(Qt::MouseFocusReason); // so the text is entered when the user leaves the field
    TakeInput(true, [&] { QLineEdit::dropEvent(event); });
}
