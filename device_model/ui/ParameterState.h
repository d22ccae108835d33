#pragma once

#include "device_model/ParameterBase.h"

#include <chrono>
#include <optional>
#include <string>

class CPrimitiveParameter;

/// Returns whether there is a stored value to show or print. What the device tells must have been read, and what
/// methods work out from it must have been worked out. All other values are the instance's own.
bool IsValueKnown(const CPrimitiveParameter& parameter);

/// Returns whether the device has told the value before, but not since then, or not when it was last asked. It is still
/// shown and printed, and marked as such. Results aren't, as the one of an earlier test must not look like that of the
/// next.
bool IsValueEarlier(const CPrimitiveParameter& parameter, std::chrono::sys_seconds since = {});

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
