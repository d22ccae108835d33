#pragma once

#include "device_model/DataSet.h"

#include <cstdint>

/// Is notified of new values of a parameter, on the thread that wrote them.
class IParameterObserver
{
public:
    virtual ~IParameterObserver() = default;
    virtual void OnParameterEdited(std::int32_t parameterId, DataSetId dataSet) = 0;
    /// New bytes arrived.
    virtual void OnParameterValueSet(std::int32_t parameterId, DataSetId dataSet) = 0;
};
