#include "platform/window/EditField.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QValidator>
#include <algorithm>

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
        if (!m_field.Admit(before, entry, after))
            return Invalid;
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

void EditField::keyPressEvent(QKeyEvent* event)
{
    const bool isShortcut =
        event->modifiers() == Qt::ControlModifier && event->key() >= Qt::Key_A && event->key() <= Qt::Key_Z;
    if (isShortcut && !IsAllowed(text(), cursorPosition(), QChar(event->key() - Qt::Key_A + 1)))
        return;

    const QScopedValueRollback typing(m_isTyping, !event->matches(QKeySequence::Paste));
    QLineEdit::keyPressEvent(event);
}

void EditField::inputMethodEvent(QInputMethodEvent* event)
{
    const QScopedValueRollback typing(m_isTyping, true);
    QLineEdit::inputMethodEvent(event);
}

void EditField::dropEvent(QDropEvent* event)
{
    const QScopedValueRollback typing(m_isTyping, true);
    QLineEdit::dropEvent(event);
}
