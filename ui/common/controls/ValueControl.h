#pragma once

#include "ui/common/controls/ControlBase.h"

class QLabel;

/// The small picture that says how a value stands.
QPixmap GetStateIcon(DataState state, const QWidget& widget);

constexpr QSize usualField{150, 24};

/// The sizes of the row in which most controls show their value.
struct RowGeometry
{
    QSize field = usualField;
    int labelHeight = 32;
    /// At least; the unit always has room.
    int unitWidth = 40;
    /// The label stands above the field, in narrow columns.
    bool isLabelAbove = false;
};

/// A control whose value stands in a row: label, status icon, field, unit.
class CValueControl : public CFdtControlBase
{
public:
    /// Labels of new controls are this wide. A view that fits them to its longest one changes it while it is built.
    static int labelWidth;

    CValueControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller,
                  const RowGeometry& geometry = {});

    void UpdateEnableState() override;

protected:
    /// The widget that shows the value, a child of this one; called once, from the constructor of the concrete control.
    void SetField(QWidget& field);

    /// The user may change the value now.
    bool IsFieldEditable() const { return !IsReadOnly() && IsEditable(); }
    /// Lets the user change the value, or only read it.
    virtual void SetFieldEditable(bool isEditable) = 0;

    void ShowDataState(DataState state, const std::u16string& toolTip) override;
    void ApplyLabel(const ControlData& answer);
    void ApplyToolTip(const ControlData& answer);
    void ApplyUnit(const ControlData& answer);
    /// The tool tip of the field shows a text that is too long for it.
    void ExplainCutText(const QString& text);

private:
    void SetLabel(std::u16string_view text);
    void FitToUnit();

    RowGeometry m_geometry;
    QLabel* m_label;
    QLabel* m_icon;
    QLabel* m_unit;
    QWidget* m_field = nullptr;
    /// Nothing until it is shown for the first time.
    std::optional<bool> m_isShownEditable;
};
