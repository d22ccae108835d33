/*
 * Switches the active data set and restores the former one in the destructor, even when an
 * exception ends the scope. Copying is forbidden, since each copy would restore it again.
 */
#pragma once

#include "device_model/IParameters.h"

/// Activates another data set until the end of the scope.
class CActiveDataSet
{
public:
    CActiveDataSet(IParameters& parameters, DataSetId id)
        : m_parameters(parameters), m_former(parameters.GetActiveDataSetId())
    {
        m_parameters.SetActiveVirtualMemory(id);
    }
    ~CActiveDataSet() { m_parameters.SetActiveVirtualMemory(m_former); }
    CActiveDataSet(const CActiveDataSet&) = delete;
    CActiveDataSet& operator=(const CActiveDataSet&) = delete;

private:
    IParameters& m_parameters;
    const DataSetId m_former;
};
