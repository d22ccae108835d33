#pragma once

#include "device_model/PrimitiveParameter.h"

/// Holds a date between 1900 and 2155. Its text looks like "2021-07-15".
class CDateParameter final : public CPrimitiveParameter
{
public:
    CDateParameter(IVirtualMemory& memory, const ParameterDefinition& definition);

    std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view text) override;
    void ApplyDefaultValue() override;

    int GetDay() const { return Get(Day); }
    int GetMonth() const { return Get(Month); }
    int GetYear() const { return Get(Year); }
    // When the number is out of range, these throw a `std::range_error` with a text for the user, and change nothing.
    void SetDay(int day) { Set(Day, day); }
    void SetMonth(int month) { Set(Month, month); }
    void SetYear(int year) { Set(Year, year); }

private:
    std::u16string PrintValue(ImageView view) const override;

    struct Field;
    static const Field Day;
    static const Field Month;
    static const Field Year;

    int Get(const Field& field) const;
    void Set(const Field& field, int value);
};
