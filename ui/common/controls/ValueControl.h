#pragma once

#include "ui/common/controls/ControlBase.h"

class QLabel;

/// Returns the icon for the state of a value.
QPixmap GetStateIcon(DataState state, const QWidget& widget);

/// Adds a label that shows its text as it is, without markup.
QLabel* AddLabel(QWidget* parent, QRect place, Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignVCenter);

constexpr QSize usualField{150, 24};

/// The sizes of the row in which most controls show their value.
struct RowGeometry
{
    QSize field = usualField;
    int labelHeight = 32;
    /// The smallest width. A longer unit gets more room.
    int unitWidth = 40;
    /// In narrow columns, the label is above the field.
    bool isLabelAbove = false;
};

/// A control whose value stands in a row: label, status icon, field, unit.
class CValueControl : public CFdtControlBase
{
public:
    /// The width of labels in new controls. A view can change it while it is being built, to fit its longest label.
    static int labelWidth;

    CValueControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                  const RowGeometry& geometry = {});

    void UpdateEnableState() override;

protected:
    /// Sets the child widget that shows the value. The constructor of each derived control calls it once.
    void SetField(QWidget& field);

    /// Makes the field editable or read-only.
    virtual void SetFieldEditable(bool isEditable) = 0;

    void ShowDataState(DataState state, const std::u16string& toolTip) override;
    void ApplyLabel(const ControlData& answer);
    void ApplyToolTip(const ControlData& answer);
    void ApplyUnit(const ControlData& answer);
    /// Shows the text in the tooltip when it is too long for the field.
    void ExplainCutText(const QString& text);

private:
    void SetLabel(std::u16string_view text);
    void FitToUnit();
    /// Shows the whole label, however long it is.
    void FitToLabel();

    RowGeometry m_geometry;
    QLabel* m_label;
    QLabel* m_icon;
    QLabel* m_unit;
    QWidget* m_field = nullptr;
    /// Empty until the field is shown for the first time.
    std::optional<bool> m_isShownEditable;
};
