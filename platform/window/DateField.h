#pragma once

#include <QDateEdit>

/// Accepts a date typed in full, such as 2021-07-15. Qt's own field skips parts of it.
class DateField : public QDateEdit
{
public:
    explicit DateField(QWidget* parent);

    bool eventFilter(QObject* watched, QEvent* event) override;

protected:
    void keyPressEvent(QKeyEvent* event) override;
};
