#pragma once

#include "device_model/PrimitiveParameter.h"

/// Holds a number whose values or bits have names.
class CListedValueParameter : public CPrimitiveParameter
{
public:
    /// Returns the values in the order of the table. You can go on using the list when another one has replaced it.
    EnumValues GetEnumValues() const { return *m_values; }
    /// The table must outlive the parameter.
    void SetEnumValues(const EnumValues& values);

    std::uint32_t GetCurrentValue(ImageView view = ImageView::Working) const
    {
        return GetValueWrapper().GetUInt32(view);
    }

    // These return text keys. The key is "UNKNOWN_VALUE" when the value isn't listed.

    std::u16string GetValueDescription(std::uint32_t value) const;
    std::u16string GetValueHelp(std::uint32_t value) const;

    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;

protected:
    CListedValueParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    const CPossibleEnumValue* FindValue(std::uint32_t value) const;

private:
    /// Returns the number as text, never its description.
    std::u16string PrintValue(ImageView view) const override;
    virtual bool IsAllowed(std::uint32_t value) const = 0;

    std::atomic<const EnumValues*> m_values;
};
