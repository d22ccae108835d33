#pragma once

#include <cstdint>

/// How a control names the data set that it shows. `IParameterAccess::GetFunctionId` returns the code for a control.
enum class DataSetCode : std::int32_t
{
    /// Before a control knows its code. It works like `Online`.
    Unset = 0,
    /// The stored values.
    Offline = 1,
    /// The values of the device. Requests with this code also reach the device.
    Online = 2,
    // These read the values of the device that are known, but never ask the device.
    KnownOnline = 4,
    KnownOnline12 = 12,
};
