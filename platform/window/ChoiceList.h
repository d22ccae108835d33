#pragma once

#include <QComboBox>
#include <functional>

/// Shows a drop-down list and reports what the user chooses. Selections by code run no handler.
class ChoiceList : public QComboBox
{
public:
    explicit ChoiceList(QWidget* parent);

    /// Runs when the user chooses an entry from the list or by key, even the same one again.
    void OnChosen(std::function<void()> handler);
    /// Runs when the list is closed. A chosen entry is selected by then.
    void OnClosed(std::function<void()> handler) { m_onClosed = std::move(handler); }

    /// The user can still open a read-only list. The handler has to undo his choice.
    void SetReadOnly(bool isReadOnly);

    void showPopup() override;
    void hidePopup() override;

protected:
    /// Draws a read-only list as plain text, like a text field.
    void paintEvent(QPaintEvent* event) override;

private:
    std::function<void()> m_onClosed;
    bool m_isOpen = false;
    bool m_isReadOnly = false;
};
