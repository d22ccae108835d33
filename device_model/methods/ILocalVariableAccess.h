#pragma once

#include <string_view>

class CParameterBase;
class CPrimitiveParameter;

/// The local variables of a running method, by their names. For an unknown name, they log it and return null.
class ILocalVariableAccess
{
public:
    virtual ~ILocalVariableAccess() = default;
    virtual CParameterBase* GetVariable(std::u16string_view name) const = 0;
    /// Throws for one without a value.
    virtual CPrimitiveParameter* GetPrimitiveVariable(std::u16string_view name) const = 0;
    /// Throws for one that is no number.
    virtual CPrimitiveParameter* GetNumericVariable(std::u16string_view name) const = 0;
};
