#pragma once

#include <cstdint>

/// Tells which descriptor a control needs for a parameter.
enum class ParameterTypeClass : std::int32_t
{
    Numeric = 0,
    Text = 1,
    Choice = 2,
    BitEnumeration = 3,
    Custom = 4,
    None = 5,
    DateAndTime = 6,
    ValueArray = 7,
};
