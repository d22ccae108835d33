#pragma once

#include <QComboBox>
#include <functional>

/// A drop-down list that says what the user does with it. What code selects runs no handler.
class ChoiceList : public QComboBox
{
public:
    explicit ChoiceList(QWidget* parent);

    /// Runs when the user takes an entry, be it the same again: from the list, with the keys, or with the wheel.
    void OnChosen(std::function<void()> handler);
    /// Runs when the list was closed, with the entry that was taken, if any.
    void OnClosed(std::function<void()> handler) { m_onClosed = std::move(handler); }

    /// The user can still look at the entries. Whoever handles his choice takes it back.
    void SetReadOnly(bool isReadOnly);

    void showPopup() override;
    void hidePopup() override;

protected:
    /// What can't be changed is plain text, as in a text field.
    void paintEvent(QPaintEvent* event) override;

private:
    std::function<void()> m_onClosed;
    bool m_isOpen = false;
    bool m_isReadOnly = false;
};
