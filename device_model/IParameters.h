#pragma once

#include "device_model/DataSet.h"
#include "platform/threads/CriticalSection.h"

class IVirtualMemory;

/// Holds the data sets of an instance, knows which of them is active, and has the lock for their values.
///
/// When an id or a name is unknown, the functions throw a standard exception and change nothing.
class IParameters
{
public:
    virtual ~IParameters() = default;

    /// Returns false when the id is taken. The caller still owns the data set.
    virtual bool AddVirtualMemory(IVirtualMemory& memory, DataSetId id) = 0;
    virtual IVirtualMemory& GetVirtualMemory(DataSetId id) const = 0;

    virtual void SetActiveVirtualMemory(DataSetId id) = 0;
    /// Activates the data set that has the same name as this one.
    virtual void SelectVirtualMemory(const IVirtualMemory& memory) = 0;
    /// Throws when no data set is active. Call it again for each task, as the active data set may change.
    virtual IVirtualMemory& GetActiveVirtualMemory() const = 0;
    virtual DataSetId GetActiveDataSetId() const = 0;

    virtual Threading::CCriticalSection* GetLock() = 0;
    virtual bool IsModified(DataSetId id) const = 0;
};
