#pragma once

#include <string_view>

class CParameterBase;
class CPrimitiveParameter;

/// Finds the local variables of a running method by their names. If a name is unknown, this is logged, and the result
/// is null.
class ILocalVariableAccess
{
public:
    virtual ~ILocalVariableAccess() = default;
    virtual CParameterBase* GetVariable(std::u16string_view name) const = 0;
    /// Throws when the variable has no value.
    virtual CPrimitiveParameter* GetPrimitiveVariable(std::u16string_view name) const = 0;
    /// Throws when the variable isn't a number.
    virtual CPrimitiveParameter* GetNumericVariable(std::u16string_view name) const = 0;
};
