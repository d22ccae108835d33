#pragma once

#include "device_model/ParameterBase.h"

#include <chrono>
#include <optional>
#include <string>

class CPrimitiveParameter;

/// Returns whether there is a stored value to show or print. What the device tells must have been read, and what
/// methods work out from it must have been worked out. All other values are the instance's own.
bool IsValueKnown(const CPrimitiveParameter& parameter);

/// Holds what a user interface shows about the state of a value.
struct ParameterState
{
    /// The value is not available while the device's current value is unknown.
    bool isAvailable = true;
    /// Says whether an open edit has changed the value.
    bool isModified = false;
    /// Says what is wrong with the value, as a text for the user. The text may be empty.
    std::optional<std::u16string> semanticError{};
};

/// A value of the device counts as current until it is older than this age.
ParameterState EvaluateParameterState(const CParameterBase& parameter,
                                      std::chrono::seconds maxValueAge = DefaultMaxValueAge);
