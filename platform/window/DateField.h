#pragma once

#include <QDateEdit>

/// Accepts a date typed in full, such as 2021-07-15. Qt's own field skips parts of it, and always shows a date.
class DateField : public QDateEdit
{
public:
    explicit DateField(QWidget* parent);

    /// Leaves the field empty while the date is unknown. A user who enters the field starts from the date that is set.
    void SetKnown(bool isKnown);

    bool eventFilter(QObject* watched, QEvent* event) override;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    QString textFromDateTime(const QDateTime& dateTime) const override;

private:
    void RewriteText();

    bool m_isKnown = true;
};
