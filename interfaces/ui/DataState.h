#pragma once

#include <cstdint>

/// Describes the state of a value, a page or an entry of the navigation. Worse states have higher numbers.
enum class DataState : std::int32_t
{
    Normal = 0,
    /// The value is read from the device repeatedly.
    Refreshing = 1,
    InstanceDataSet = 2,
    Modified = 3,
    SemanticError = 4,
    NotAvailable = 5,
    /// Some values of a page or entry have changed, and some are wrong.
    ModifiedAndWrong = 7,
};
