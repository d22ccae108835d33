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

enum class ValueState : std::int32_t
{
    Initial = 0,
    Edited = 1,
    /// Bytes have arrived.
    Set = 4,
};

/// A parameter with a value.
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
    /// Of a fixed unit.
    std::u16string GetUnitKey() const;
    /// The text of the unit; empty without one.
    std::u16string GetUnit() const;

    bool IsVisible() const { return m_isVisible; }
    void SetVisible(bool isVisible);

    // The value

    CValueWrapper& GetValueWrapper() { return m_value; }
    const CValueWrapper& GetValueWrapper() const { return m_value; }
    std::size_t GetSize() const override { return m_value.GetSize(); }

    /// The value as the user sees it.
    virtual std::u16string GetEngineeringValue() const = 0;
    /// Sets a value that the user typed. Returns what is wrong with it, as a text for the user, or nothing when it was
    /// accepted. A number that its type holds is stored even when it lies outside its range.
    virtual std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) = 0;
    /// The user has chosen the value that is in the edit. The device may have another one than the data set, so it is a
    /// change even if it looks the same.
    void MarkAsEntered();
    virtual void ApplyDefaultValue() = 0;
    /// Forgets a refused text, so that the control shows the value again.
    virtual void ForgetRefusedText() {}

    /// What is wrong with the current value, as a text for the user; nothing when it is valid.
    virtual std::optional<std::u16string> CheckValue() const { return ValidateValue(); }
    /// The same by the validator alone.
    std::optional<std::u16string> ValidateValue() const;
    void SetValidator(std::unique_ptr<IValueValidator> validator);
    /// On at first.
    void SetValidation(bool isOn) { m_isValidationOn = isOn; }
    /// Whether the validator may deal with a failed check itself. Off at first.
    void SetFailureHandling(bool isOn) { m_isFailureHandlingOn = isOn; }

    /// The stored bytes, as requests carry them.
    ValueBytes GetRawValue() const { return m_value.GetBytes(); }
    /// Stores bytes that have arrived, as many as `GetSize` returns. Returns whether the value has changed.
    bool SetRawValue(std::span<const std::uint8_t> bytes);
    /// Numbers are stored with the least significant byte first, and are reversed in requests and responses. Texts
    /// aren't.
    bool IsReversedOnWire() const;

    /// False while the device's value is not known.
    bool IsValueValid() const { return m_isValueValid; }
    void InvalidateValue() { m_isValueValid = false; }
    ValueState GetValueState() const { return m_valueState; }
    /// Whether the value came from the device and has been known ever since.
    bool IsToldByDevice() const { return m_valueState == ValueState::Set && m_isValueValid; }
    /// Whether the stored value is the one that the device has told lately.
    bool HasCurrentDeviceValue() const;

    // Who follows the value

    void AddUpdater(std::unique_ptr<CUpdaterBase> updater);
    bool HasUpdaters() const { return !m_updaters.empty(); }
    /// One that fails is logged; the others run.
    void RunUpdaters();
    /// The same, after the updaters were given the menus.
    void UpdateWithContext(IMenuBuilder& menus);
    /// On at first.
    void SetUpdating(bool isOn) { m_isUpdatingOn = isOn; }
    /// Of the parameters with updaters, those with a higher rank are read first.
    std::int32_t GetUpdateRank() const { return m_updateRank; }
    void SetUpdateRank(std::int32_t rank) { m_updateRank = rank; }
    /// The observer must outlive the parameter.
    void AddValueObserver(IParameterObserver& observer);

    /// Runs what follows an edit.
    void OnValueEdited();

    // Device methods around an edit. Every method runs. A failure is logged, and the result is then false.

    bool ExecutePreEditAction(IOperations& operations) const;
    bool ExecutePostEditAction(IOperations& operations) const;

protected:
    CPrimitiveParameter(IVirtualMemory& memory, const ParameterDefinition& definition, std::size_t textSize = 0);

    void SetValueState(ValueState state) { m_valueState = state; }

private:
    void LogFailedValidation() const;
    bool ExecuteMethod(IOperations& operations, std::int32_t methodId) const;

    const ParameterDefinition& m_definition;
    CValueWrapper m_value;
    std::vector<std::unique_ptr<CUpdaterBase>> m_updaters;
    std::vector<IParameterObserver*> m_observers;
    std::unique_ptr<IValueValidator> m_validator;
    std::atomic<ValueState> m_valueState = ValueState::Initial;
    std::atomic<bool> m_isVisible = true;
    std::atomic<bool> m_isValueValid = true;
    std::atomic<bool> m_isValidationOn = true;
    std::atomic<bool> m_isFailureHandlingOn = false;
    std::atomic<bool> m_isUpdatingOn = true;
    std::atomic<std::int32_t> m_updateRank = 0;
};
