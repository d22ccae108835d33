#pragma once

#include "device_model/PrimitiveParameter.h"

/// Holds an integer, a floating-point number or an index.
///
/// Ranges and default values are in raw units, before scale and offset.
class CNumericParameter final : public CPrimitiveParameter
{
public:
    CNumericParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;
    void ApplyDefaultValue() override;
    void ForgetRefusedText() override { m_hasInvalidText = false; }
    std::optional<std::u16string> CheckValue() const override;

    /// Returns the format in lower case. It can be empty only for floating-point numbers.
    std::u16string GetDisplayFormat() const;
    double GetScaleFactor() const { return GetAttributes().scale; }

    const CNumericRange& GetRange() const { return *m_range; }
    /// The range must outlive the parameter.
    void SetRange(const CNumericRange& range);
    bool IsInRange(double rawValue) const;
    /// Returns whether the range allows every value of the type.
    bool IsTypeLimitRange() const;
    /// These return the bounds of the first range. Where it has none, they return those of the type.
    std::u16string GetMinimumText() const { return GetMinimumText(GetRange()); }
    std::u16string GetMaximumText() const { return GetMaximumText(GetRange()); }
    // These do the same for another range of the chain.
    std::u16string GetMinimumText(const CNumericRange& range) const;
    std::u16string GetMaximumText(const CNumericRange& range) const;

private:
    std::u16string PrintValue(ImageView view) const override;
    double ToEngineeringValue(double rawValue) const;
    std::u16string GetTypeLimitText(double limit) const;
    std::u16string FormatValue(double engineeringValue) const;
    std::u16string GetOutOfRangeText() const;

    std::atomic<const CNumericRange*> m_range;
    std::atomic<bool> m_hasInvalidText = false;
};
