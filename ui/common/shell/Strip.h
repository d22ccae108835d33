#pragma once

#include <QWidget>

/// An area that stands below others, with a thin line on top.
class CStrip : public QWidget
{
public:
    CStrip(QWidget* parent, int height);

protected:
    void paintEvent(QPaintEvent* event) override;
};
