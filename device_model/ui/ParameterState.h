#pragma once

#include "device_model/ParameterBase.h"

#include <chrono>
#include <optional>
#include <string>

/// What a user interface shows about a value.
struct ParameterState
{
    /// False while the device's current value is not known.
    bool isAvailable = true;
    /// An open edit has changed it.
    bool isModified = false;
    /// What is wrong with it, for the user; it may be an empty text.
    std::optional<std::u16string> semanticError{};
};

/// A value of the device counts as current until it is older than the age.
ParameterState EvaluateParameterState(const CParameterBase& parameter,
                                      std::chrono::seconds maxValueAge = DefaultMaxValueAge);
