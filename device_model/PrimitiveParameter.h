#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/ParameterDefinition.h"
#include "device_model/ValueWrapper.h"

#include <atomic>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CUpdaterBase;
class IMenuBuilder;
class IOperations;
class IParameterObserver;
class IValueValidator;

/// Represents a parameter that has a value.
class CPrimitiveParameter : public CParameterBase
{
public:
    ~CPrimitiveParameter() override;

    const ParameterDefinition& GetDefinition() const { return m_definition; }
    const ParameterAttributes& GetAttributes() const { return m_definition.attributes; }
    EValueType GetTypeCode() const { return m_definition.type; }
    ParameterHandling GetHandling() const { return m_definition.handling; }
    std::u16string GetLabelKey() const override;
    std::u16string GetHelpKey() const override;
    /// Returns the text key of a fixed unit. It is empty when there is none.
    std::u16string GetUnitKey() const;
    /// Returns the text of the unit, or nothing when there is none.
    std::u16string GetUnit(ImageView view = ImageView::Working) const;

    bool IsVisible() const { return m_isVisible; }
    void SetVisible(bool isVisible);

    // Value

    CValueWrapper& GetValueWrapper() { return m_value; }
    const CValueWrapper& GetValueWrapper() const { return m_value; }
    std::size_t GetSize() const override { return m_value.GetSize(); }

    /// Returns the value as the user sees it. While he is editing it, the stored view still has the old one.
    std::u16string GetEngineeringValue(ImageView view = ImageView::Working) const { return PrintValue(view); }
    /// Sets a value that the user typed. Returns what is wrong with it, as a text for the user, or nothing when it was
    /// accepted. A number outside its range is refused, but is stored all the same if the type can hold it.
    virtual std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) = 0;
    /// Call it when the user has chosen the value that is in the edit. The device may have another value than the data
    /// set, so the edit counts as a change even if it looks the same.
    void MarkAsEntered();
    /// Returns the value of the parameter that names the unit, or 0 when there is none.
    std::uint32_t GetUnitCode(ImageView view) const;
    /// Returns the unit in which the user has entered the value.
    std::uint32_t GetEnteredUnit() const { return m_enteredUnit; }
    virtual void ApplyDefaultValue() = 0;
    /// Forgets that the user's last text was refused, so that the control shows the value again.
    virtual void ForgetRefusedText() {}

    /// Returns what is wrong with the current value, as a text for the user, or nothing when it is valid.
    virtual std::optional<std::u16string> CheckValue() const { return ValidateValue(); }
    /// Asks only the validator.
    std::optional<std::u16string> ValidateValue() const;
    void SetValidator(std::unique_ptr<IValueValidator> validator);
    /// Switches the validator on or off. It is on at first.
    void SetValidation(bool isOn) { m_isValidationOn = isOn; }
    /// Allows the validator to deal with a failed check itself. This is off at first.
    void SetFailureHandling(bool isOn) { m_isFailureHandlingOn = isOn; }

    /// Returns the stored bytes. Requests carry them.
    ValueBytes GetRawValue() const { return m_value.GetBytes(); }
    /// Returns the stored bytes as a file of the instance holds them.
    virtual ValueBytes GetSavedValue() const { return GetRawValue(); }
    /// Stores bytes that have arrived. There must be as many as `GetSize` returns. Returns whether the value has
    /// changed.
    bool SetRawValue(std::span<const std::uint8_t> bytes);
    /// Returns whether requests and responses carry the bytes in reverse order. That is so for numbers, which are
    /// stored with the least significant byte first.
    bool IsReversedOnWire() const;

    /// Returns false when the last read has failed, or the value must be read again.
    bool IsValueValid() const { return m_isValueValid; }
    void InvalidateValue() { m_isValueValid = false; }
    /// Returns whether the value came from the device and hasn't become invalid since.
    bool IsToldByDevice() const { return IsKnown() && m_isValueValid; }
    /// Returns whether the stored value was read from the device, or entered in the offline data set. A value that
    /// wasn't is a default, or comes from a file or from the device that was there before. So nobody may show, print or
    /// use it as the device's.
    bool IsKnown() const { return m_value.IsKnown(); }
    /// Call it when the device may have another value by now. Then it is read again before anybody uses it.
    void ForgetValue();
    /// Returns the parameters that tell what this value means, such as its unit, as long as the device hasn't told
    /// theirs. Until then, nobody may show the value or write it.
    std::vector<std::int32_t> FindUnknownMeanings() const;
    /// Returns whether this value means something else when the other parameter changes.
    bool IsExplainedBy(std::int32_t otherId) const;
    /// Returns whether the stored value was read from the device only lately.
    bool HasCurrentDeviceValue() const;

    // Updaters and observers

    void AddUpdater(std::unique_ptr<CUpdaterBase> updater);
    bool HasUpdaters() const { return !m_updaters.empty(); }
    /// Runs the updaters of this parameter. If one fails, this is logged, and the others still run.
    void RunUpdaters();
    /// Gives the menus to the updaters and runs them.
    void UpdateWithContext(IMenuBuilder& menus);
    /// Switches the updaters on or off. They are on at first.
    void SetUpdating(bool isOn) { m_isUpdatingOn = isOn; }
    /// Parameters with updaters are read in the order of their ranks. The highest comes first.
    std::int32_t GetUpdateRank() const { return m_updateRank; }
    void SetUpdateRank(std::int32_t rank) { m_updateRank = rank; }
    /// The observer must outlive the parameter.
    void AddValueObserver(IParameterObserver& observer);

    /// Does what must follow an edit: runs updaters, observers and notifications.
    void OnValueEdited();

    // These run the device methods around an edit. If one fails, this is logged, the others still run, and the result
    // is false.

    bool ExecutePreEditAction(IOperations& operations) const;
    bool ExecutePostEditAction(IOperations& operations) const;

protected:
    CPrimitiveParameter(IVirtualMemory& memory, const ParameterDefinition& definition, std::size_t textSize = 0);

private:
    virtual std::u16string PrintValue(ImageView view) const = 0;
    void LogFailedValidation() const;
    bool ExecuteMethod(IOperations& operations, std::int32_t methodId) const;

    const ParameterDefinition& m_definition;
    CValueWrapper m_value;
    std::vector<std::unique_ptr<CUpdaterBase>> m_updaters;
    std::vector<IParameterObserver*> m_observers;
    std::unique_ptr<IValueValidator> m_validator;
    std::atomic<std::uint32_t> m_enteredUnit = 0;
    std::atomic<bool> m_isVisible = true;
    std::atomic<bool> m_isValueValid = true;
    std::atomic<bool> m_isValidationOn = true;
    std::atomic<bool> m_isFailureHandlingOn = false;
    std::atomic<bool> m_isUpdatingOn = true;
    std::atomic<std::int32_t> m_updateRank = 0;
};
