#pragma once

#include <optional>
#include <string>

class CPrimitiveParameter;

/// Checks more about a value than its range.
class IValueValidator
{
public:
    virtual ~IValueValidator() = default;
    /// Returns what is wrong with the current value, as a text for the user, or nothing when it is valid.
    virtual std::optional<std::u16string> Check(const CPrimitiveParameter& parameter) const = 0;
    /// Called after a failed check if `SetFailureHandling` is on for the parameter. Returns true when the value is
    /// accepted after all.
    virtual bool HandleFailure(const CPrimitiveParameter&) { return false; }
};
