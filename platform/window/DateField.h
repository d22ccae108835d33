#pragma once

#include <QDateEdit>

/// A date edit in which a date can be typed as it is written: 2021-07-15. Qt's own leaves out parts of it.
class DateField : public QDateEdit
{
public:
    explicit DateField(QWidget* parent);

    bool eventFilter(QObject* watched, QEvent* event) override;

protected:
    void keyPressEvent(QKeyEvent* event) override;
};
