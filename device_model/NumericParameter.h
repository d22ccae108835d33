#pragma once

#include "device_model/PrimitiveParameter.h"

/// Integers, floating-point numbers and indexes.
///
/// Ranges are in raw units, and so is the default value.
class CNumericParameter final : public CPrimitiveParameter
{
public:
    CNumericParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    std::u16string GetEngineeringValue() const override;
    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;
    void ApplyDefaultValue() override;
    void ForgetRefusedText() override { m_hasInvalidText = false; }
    std::optional<std::u16string> CheckValue() const override;

    /// In lower case. Only floating-point numbers may have none.
    std::u16string GetDisplayFormat() const;
    double GetScaleFactor() const { return GetAttributes().scale; }

    const CNumericRange& GetRange() const { return *m_range; }
    /// The range must outlive the parameter.
    void SetRange(const CNumericRange& range);
    bool IsInRange(double rawValue) const;
    /// Whether the range is no narrower than the type.
    bool IsTypeLimitRange() const;
    /// The bounds of the first range, or the type's where it has none.
    std::u16string GetMinimumText() const { return GetMinimumText(GetRange()); }
    std::u16string GetMaximumText() const { return GetMaximumText(GetRange()); }
    // The same for another range of the chain.
    std::u16string GetMinimumText(const CNumericRange& range) const;
    std::u16string GetMaximumText(const CNumericRange& range) const;

private:
    double ToEngineeringValue(double rawValue) const;
    std::u16string GetTypeLimitText(double limit) const;
    std::u16string FormatValue(double engineeringValue) const;
    std::u16string GetOutOfRangeText() const;

    std::atomic<const CNumericRange*> m_range;
    std::atomic<bool> m_hasInvalidText = false;
};
