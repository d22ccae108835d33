#pragma once

class QLineEdit;

/// Keeps the cursor and the selection of a text field while its text is replaced. A live value may change just before
/// the user types over it, and his digits must not mix with the new ones.
class TextSelection
{
public:
    explicit TextSelection(const QLineEdit& field);

    /// The field may be another one that shows the same value.
    void Restore(QLineEdit& field) const;

private:
    bool m_isAllSelected;
    // Both count from the end of the text, because numbers keep their last digits in place when they grow.
    int m_cursor;
    int m_anchor;
};
