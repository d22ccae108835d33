#pragma once

#include "ui/common/controls/ControlBase.h"

class QLabel;
class QProgressBar;

/// A number as a bar between its limits.
class CFdtFloatBarControl : public CFdtControlBase
{
public:
    CFdtFloatBarControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    std::optional<std::u16string> FindInvalidValue() const override;
    bool IsValueModified() const override { return false; }
    void ShowDataState(DataState state, const std::u16string& toolTip) override;

private:
    /// Returns the position on the bar, from 0 to 1, or nothing when a number is missing.
    std::optional<double> FindShare() const;

    QLabel* m_icon;
    QLabel* m_label;
    QLabel* m_value;
    QLabel* m_minimum;
    QLabel* m_maximum;
    QProgressBar* m_bar;
    std::u16string m_valueText;
    std::u16string m_minimumText;
    std::u16string m_maximumText;
};
