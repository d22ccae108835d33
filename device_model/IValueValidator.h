#pragma once

#include <optional>
#include <string>

class CPrimitiveParameter;

/// A check of a value beyond its range.
class IValueValidator
{
public:
    virtual ~IValueValidator() = default;
    /// What is wrong with the current value, for the user; nothing when it is right.
    virtual std::optional<std::u16string> Check(const CPrimitiveParameter& parameter) const = 0;
    /// Asked after a failed check, when the parameter's `SetFailureHandling` is on. True when the value may stand.
    virtual bool HandleFailure(const CPrimitiveParameter&) { return false; }
};
