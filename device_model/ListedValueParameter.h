#pragma once

#include "device_model/PrimitiveParameter.h"

/// A number whose values or bits have names.
class CListedValueParameter : public CPrimitiveParameter
{
public:
    /// In the order of the table. The list stays valid while it is used, even when it is replaced.
    EnumValues GetEnumValues() const { return *m_values; }
    /// The table must outlive the parameter.
    void SetEnumValues(const EnumValues& values);

    std::uint32_t GetCurrentValue() const { return GetValueWrapper().GetUInt32(); }

    // Text keys; "UNKNOWN_VALUE" for a value that is not listed.

    std::u16string GetValueDescription(std::uint32_t value) const;
    std::u16string GetValueHelp(std::uint32_t value) const;

    /// The number, never its description.
    std::u16string GetEngineeringValue() const override;
    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;

protected:
    CListedValueParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    const CPossibleEnumValue* FindValue(std::uint32_t value) const;

private:
    virtual bool IsAllowed(std::uint32_t value) const = 0;

    std::atomic<const EnumValues*> m_values;
};
