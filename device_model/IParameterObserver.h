#pragma once

#include "device_model/DataSet.h"

#include <cstdint>

/// Learns of new values of a parameter, on the thread that wrote them.
class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;
    virtual void OnParameterEdited(std::int32_t parameterId, DataSetId dataSet) = 0;
    /// The value came as bytes, usually from the device.
    virtual void OnParameterValueSet(std::int32_t parameterId, DataSetId dataSet) = 0;
};
