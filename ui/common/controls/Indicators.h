#pragma once

#include "ui/common/controls/NumericControl.h"

class Gauge;
class Led;
class QLabel;
class QProgressBar;

/// A live number in large digits.
class CFdtAnalogDisplayControl : public CValueControl
{
public:
    CFdtAnalogDisplayControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    /// Returns nothing while the value isn't available, or isn't a number.
    std::optional<double> GetCurrentValue() const;

protected:
    void ApplyData(const ControlData& answer) override;
    std::optional<std::u16string> FindInvalidValue() const override;
    bool IsValueModified() const override { return false; }
    void SetFieldEditable(bool) override {}
    void ShowDataState(DataState state, const std::u16string& toolTip) override;

private:
    Gauge* m_gauge;
    NumberShape m_shape;
    std::u16string m_value;
    std::unique_ptr<IValidator> m_validator;
};

/// Shows a lamp for each bit of a value that can't be edited, after the value's status icon.
class CLampControl : public CFdtControlBase
{
public:
    CLampControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                 QPoint firstLamp, std::optional<std::uint32_t> onlyMask = std::nullopt);

    void UpdateEnableState() override;

protected:
    void ApplyData(const ControlData& answer) override;
    bool IsValueModified() const override { return false; }
    void ShowDataState(DataState state, const std::u16string& toolTip) override;

private:
    struct Lamp
    {
        std::uint32_t mask;
        Led* led;
        QLabel* label;
    };

    /// Without a value, no lamp is lit.
    void ShowBits(std::vector<BitEnumerator> bits, std::optional<std::uint32_t> value);
    void SetBits(const std::vector<BitEnumerator>& bits);

    const QPoint m_firstLamp;
    /// The only bit to show. Without it, all are shown.
    const std::optional<std::uint32_t> m_onlyMask;
    QLabel* m_icon;
    std::vector<Lamp> m_lamps;
};

/// One bit of a value.
class CFdtBitControl : public CLampControl
{
public:
    CFdtBitControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);
};

/// All bits of a value, beside its label.
class CFdtLEDControl : public CLampControl
{
public:
    CFdtLEDControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;

private:
    QLabel* m_label;
};

/// All bits of a value, under its label and a line.
class CFdtLEDControl2 : public CLampControl
{
public:
    CFdtLEDControl2(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    void SetLayoutWidth(int width) override;

protected:
    void ApplyData(const ControlData& answer) override;

private:
    CFdtControlBase* m_caption;
};
