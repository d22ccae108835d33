#pragma once

#include <cstdint>

/// Names the data set that a control shows. `IParameterAccess::GetFunctionId` returns the code for a control.
enum class DataSetCode : std::int32_t
{
    /// The control doesn't know its code yet. This works like `Online`.
    Unset = 0,
    /// The control shows the stored values.
    Offline = 1,
    /// The control shows the values of the device. Requests with this code reach the device.
    Online = 2,
    // The control shows the known values of the device. Requests with these codes don't reach the device.
    KnownOnline = 4,
    KnownOnline12 = 12,
};
