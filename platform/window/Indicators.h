#pragma once

#include <QRgb>
#include <QWidget>

/// Shows a number in large digits with fixed decimals.
class Gauge : public QWidget
{
public:
    explicit Gauge(QWidget* parent = nullptr);

    void SetValue(double value, int decimals);
    /// An outdated value is shown paler.
    void SetCurrent(bool isCurrent);
    QString GetText() const { return m_text; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QString m_text = "0";
    bool m_isCurrent = true;
};

/// Shows a lamp. When it is off, its shape differs, too, so that users don't have to rely on the colour.
class Led : public QWidget
{
public:
    explicit Led(QWidget* parent = nullptr);

    void SetColour(QRgb colour);
    void SetOn(bool isOn);
    bool IsOn() const { return m_isOn; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QRgb m_colour = 0xff00c000;
    bool m_isOn = false;
};
