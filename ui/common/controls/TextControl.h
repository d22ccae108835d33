#pragma once

#include "platform/window/EditField.h"
#include "ui/common/controls/Validator.h"
#include "ui/common/controls/ValueControl.h"

/// A value as text, which the user can change when he may.
class CFdtTextControl : public CValueControl
{
public:
    CFdtTextControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller,
                    const RowGeometry& geometry = {});

protected:
    void ApplyData(const ControlData& answer) override;
    bool IsValueModified() const override;
    std::optional<std::u16string> FindError() const override;
    void SetFieldEditable(bool isEditable) override;

    /// Why the validator refuses what the field shows.
    virtual std::optional<std::u16string> FindInvalidText() const;
    /// What the device is to get for what the user has typed.
    virtual std::u16string GetEnteredValue() const { return GetText(); }

    std::u16string GetText() const;
    /// The text that the device has: the value counts as changed when the field shows another.
    void SetReferenceText(std::u16string text) { m_referenceText = std::move(text); }
    EditField& GetField() const { return *m_field; }

private:
    void Apply(const ControlData& answer);
    void ApplyValue(const ControlData& answer);
    void SetStringLength(std::int32_t length);
    void Commit();

    EditField* m_field;
    std::int32_t m_stringLength;
    std::unique_ptr<IValidator> m_validator;
    std::optional<std::u16string> m_referenceText;
};

/// Takes only what a device can hold in packed characters: capital letters, digits and some signs.
class CFdtPackedAsciiControl : public CFdtTextControl
{
public:
    CFdtPackedAsciiControl(const ControlDescription& description, CApplicationViewBase& view,
                           IUIController* controller);
};

/// An enumerated value, of which the user reads the caption.
class CFdtEnumTextControl : public CFdtTextControl
{
public:
    CFdtEnumTextControl(const ControlDescription& description, CApplicationViewBase& view, IUIController* controller)
        : CFdtTextControl(description, view, controller)
    {
    }

protected:
    void ApplyData(const ControlData& answer) override;
};
