#pragma once

#include "device_model/ValueBytes.h"

#include <cstdint>
#include <vector>

class CPrimitiveParameter;
class IVirtualMemory;

/// Keeps what was changed in a data set while values are read from the device, and puts it back at the end of the
/// scope.
class CChangedValues
{
public:
    /// One parameter counts as changed in any case.
    CChangedValues(IVirtualMemory& memory, std::int32_t parameterId);
    ~CChangedValues();
    CChangedValues(const CChangedValues&) = delete;
    CChangedValues& operator=(const CChangedValues&) = delete;

private:
    struct Value
    {
        CPrimitiveParameter& parameter;
        bool isApplied;
        ValueBytes stored;
        ValueBytes working;
    };

    bool Restore(const Value& value);

    IVirtualMemory& m_memory;
    std::vector<Value> m_values;
};
