#pragma once

#include <QRgb>
#include <QWidget>

/// Shows a number in large digits with fixed decimals. It is empty until it gets one.
class Gauge : public QWidget
{
public:
    explicit Gauge(QWidget* parent = nullptr);

    void SetValue(double value, int decimals);
    void Clear() { SetText({}); }
    /// An outdated value is shown paler.
    void SetCurrent(bool isCurrent);
    QString GetText() const { return m_text; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void SetText(const QString& text);

    QString m_text;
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
