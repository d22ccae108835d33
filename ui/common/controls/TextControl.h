#pragma once

#include "platform/window/EditField.h"
#include "ui/common/controls/Validator.h"
#include "ui/common/controls/ValueControl.h"

/// A value as text. Users with the right to do so can change it.
class CFdtTextControl : public CValueControl
{
public:
    CFdtTextControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                    const RowGeometry& geometry = {});

protected:
    void ApplyData(const ControlData& answer) override;
    void ShowValue(const std::u16string& text) override;
    std::u16string GetShownValue() const override;
    std::optional<std::u16string> FindInvalidValue() const override;
    void SetFieldEditable(bool isEditable) override;

    /// Returns the value to send to the device for the typed text.
    virtual std::u16string GetEnteredValue() const { return GetShownValue(); }

    EditField& GetField() const { return *m_field; }

private:
    void Apply(const ControlData& answer);
    void SetStringLength(std::int32_t length);
    void Commit();

    EditField* m_field;
    std::int32_t m_stringLength;
    /// The user has looked at something else in the middle of an entry.
    bool m_isInterrupted = false;
    std::unique_ptr<IValidator> m_validator;
};

/// Accepts only characters that a device can store in packed form: capital letters, digits and some signs.
class CFdtPackedAsciiControl : public CFdtTextControl
{
public:
    CFdtPackedAsciiControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);
};

/// Shows the caption of an enumerated value.
class CFdtEnumTextControl : public CFdtTextControl
{
public:
    CFdtEnumTextControl(const ControlDescription& description, IApplicationView& view, IUIController* controller)
        : CFdtTextControl(description, view, controller)
    {
    }

protected:
    void ApplyData(const ControlData& answer) override;
    bool IsValueModified() const override { return IsModified() || GetShownValue() != GetToldValue(); }
};
