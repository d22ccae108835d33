#include "platform/window/TextSelection.h"

#include <QLineEdit>
#include <algorithm>

TextSelection::TextSelection(const QLineEdit& field)
    : m_isAllSelected(field.selectedText() == field.text())
    , m_cursor(static_cast<int>(field.text().size()) - field.cursorPosition())
    , m_anchor(m_cursor)
{
    // The anchor is the other end of the selection.
    if (field.hasSelectedText())
        m_anchor +=
            field.selectionStart() == field.cursorPosition() ? -field.selectionLength() : field.selectionLength();
}

void TextSelection::Restore(QLineEdit& field) const
{
    if (m_isAllSelected)
        return field.selectAll();
    const int length = static_cast<int>(field.text().size());
    const int cursor = std::max(length - m_cursor, 0);
    const int anchor = std::max(length - m_anchor, 0);
    field.setSelection(anchor, cursor - anchor);
}
