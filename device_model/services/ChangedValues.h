#pragma once

#include "device_model/ValueBytes.h"

#include <cstdint>
#include <optional>
#include <vector>

class CPrimitiveParameter;
class IVirtualMemory;

/// Protects the changes in a data set while values are read from the device. At the end of the scope, it restores those
/// that were overwritten.
class CChangedValues
{
public:
    /// If a parameter is about to be written, pass its id. It then counts as changed in any case.
    explicit CChangedValues(IVirtualMemory& memory, std::optional<std::int32_t> writtenId = {});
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
