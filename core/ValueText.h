#pragma once

#include <chrono>
#include <string>

class CPrimitiveParameter;

/// Holds a value as documents and reports print it.
struct ValueText
{
    std::u16string value;
    std::u16string unit;
    /// When nobody knows the value, the text says so, and there is no unit.
    bool isKnown = true;
    /// Says whether the device has told the value only before; see `IsValueEarlier`.
    bool isEarlier = false;
};

/// Returns the stored value. What the user has typed but not applied isn't printed, as nobody has it yet. A value that
/// was read before `since` counts as an earlier one.
ValueText GetValueText(const CPrimitiveParameter& parameter, std::chrono::sys_seconds since = {});
/// Returns the text that is printed in place of a value that nobody knows.
std::u16string GetUnreadText();
