#pragma once

#include <string>

class CPrimitiveParameter;

/// Holds a value as documents and reports print it.
struct ValueText
{
    std::u16string value;
    std::u16string unit;
    /// When nobody knows the value, the text says so, and there is no unit.
    bool isKnown = true;
};

/// Returns the stored value. What the user has typed but not applied isn't printed, as nobody has it yet.
ValueText GetValueText(const CPrimitiveParameter& parameter);
/// Returns the text that is printed in place of a value that nobody knows.
std::u16string GetUnreadText();
