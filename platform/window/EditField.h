#pragma once

#include <QLineEdit>
#include <functional>

/// A text field that can refuse what the user enters.
///
/// What code sets with `setText` is taken as it stands. `isModified` tells whether the user has changed it since.
class EditField : public QLineEdit
{
public:
    /// Whether a character may be entered at the position of the text. Also asked for control characters: Ctrl+V is 22.
    using CharacterRule = std::function<bool(const QString& text, qsizetype position, QChar character)>;

    explicit EditField(QWidget* parent = nullptr);

    /// For typed characters, also those of drops and input methods.
    void SetCharacterRule(CharacterRule rule) { m_rule = std::move(rule); }
    /// Pasted texts follow the rule too, as a whole. Otherwise any is taken.
    void CheckPastedText() { m_checksPastedText = true; }
    void TurnToUpperCase() { m_isUpperCase = true; }
    /// What is typed beyond it is refused, and pasted text is cut. A negative one sets no limit.
    void SetLengthLimit(int limit) { m_lengthLimit = limit; }

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    class Gate;

    /// Whether the entry is taken; it may be changed for that.
    bool Admit(const QString& before, QString& entry, const QString& after) const;
    bool IsAllowed(const QString& text, qsizetype position, QChar character) const;

    CharacterRule m_rule;
    bool m_checksPastedText = false;
    bool m_isUpperCase = false;
    int m_lengthLimit = -1;

    QString m_lastText;
    bool m_isTyping = false;
};
