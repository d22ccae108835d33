#pragma once

#include "ui/common/controls/ControlBase.h"
#include "ui/common/controls/ValueControl.h"

class PushButton;
class QLabel;
class QLineEdit;
class QProgressBar;

/// A picture from a file. It can work as a button.
class CFdtImageControl : public CFdtControlBase
{
public:
    CFdtImageControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller);

    /// Pages leave out the control when it has no picture.
    bool HasImage() const { return !m_picture.isNull(); }
    void UpdateEnableState() override;

protected:
    void ApplyData(const ControlData& answer) override;
    void paintEvent(QPaintEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    /// Keeps the old picture when the file can't be read as one.
    void Load(std::u16string_view path, QSize size);

    const std::int32_t m_actionId;
    std::u16string m_path;
    QSize m_size;
    QPixmap m_picture;
};

/// A heading on a coloured bar.
class CFdtStaticControl : public CFdtControlBase
{
public:
    CFdtStaticControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller);

protected:
    void ApplyData(const ControlData&) override {}
    void paintEvent(QPaintEvent* event) override;

private:
    const std::u16string m_text;
};

/// A button beside a label, with a text or a picture.
class CFdtLabelButtonControl : public CFdtControlBase
{
public:
    CFdtLabelButtonControl(const ControlDescription& description, CApplicationViewBase& view,
                           IUIController* controller);

    void UpdateEnableState() override;

protected:
    void ApplyData(const ControlData& answer) override;

private:
    void SetButtonText(std::u16string_view text);

    const std::int32_t m_actionId;
    QLabel* m_label;
    PushButton* m_button;
};

/// A number as a bar between its limits.
class CFdtFloatBarControl : public CFdtControlBase
{
public:
    CFdtFloatBarControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    std::optional<std::u16string> FindError() const override;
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

/// An address of four numbers.
class CFdtIPAddressControl : public CValueControl
{
public:
    CFdtIPAddressControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;
    void SetFieldEditable(bool isEditable) override;

private:
    void Commit();

    QLineEdit* m_field;
    /// The core spells the address differently from the field.
    bool m_isRespelled = false;
};
