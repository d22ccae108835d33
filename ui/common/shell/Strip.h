#pragma once

#include <QWidget>

/// An area with a thin line at its top.
class CStrip : public QWidget
{
public:
    CStrip(QWidget* parent, int height);

protected:
    void paintEvent(QPaintEvent* event) override;
};
