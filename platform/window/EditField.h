#pragma once

#include <QLineEdit>
#include <functional>

/// Shows a text field that can refuse what the user enters.
///
/// Text set with `setText` isn't checked.
class EditField : public QLineEdit
{
public:
    /// Returns whether a character may be entered at the position.
    using CharacterRule = std::function<bool(const QString& text, qsizetype position, QChar character)>;

    explicit EditField(QWidget* parent = nullptr);

    /// Sets the rule for typed characters, and for text from drops and input methods.
    void SetCharacterRule(CharacterRule rule) { m_rule = std::move(rule); }
    /// Applies the rule to pasted text, too. One wrong character rejects all of it. By default, any text can be pasted.
    void CheckPastedText() { m_checksPastedText = true; }
    void TurnToUpperCase() { m_isUpperCase = true; }
    /// Refuses characters typed beyond the limit, and cuts pasted text. A negative number means no limit.
    void SetLengthLimit(int limit) { m_lengthLimit = limit; }

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    class Gate;

    /// Returns whether the entry is accepted. May change it first.
    bool Admit(const QString& before, QString& entry, const QString& after) const;
    bool IsAllowed(const QString& text, qsizetype position, QChar character) const;
    /// Lets Qt take the input, and enters what `Admit` has made of it. If `Gate` changed the text itself, Qt would
    /// forget all earlier changes, and the user couldn't undo them.
    void TakeInput(bool isTyped, const std::function<void()>& takeInput);

    CharacterRule m_rule;
    bool m_checksPastedText = false;
    bool m_isUpperCase = false;
    int m_lengthLimit = -1;

    QString m_lastText;
    bool m_isTyping = false;
    bool m_isTakingInput = false;
    QString m_mendedEntry;
};
