#pragma once

#include "device_model/DataSet.h"
#include "platform/threads/CriticalSection.h"

class IVirtualMemory;

/// The data sets of an instance by their ids, which of them is active, and the lock of their values.
///
/// An unknown id or name throws a standard exception and changes nothing.
class IParameters
{
public:
    virtual ~IParameters() = default;

    /// Returns false when the id is taken. The caller still owns the data set.
    virtual bool AddVirtualMemory(IVirtualMemory& memory, DataSetId id) = 0;
    virtual IVirtualMemory& GetVirtualMemory(DataSetId id) const = 0;

    virtual void SetActiveVirtualMemory(DataSetId id) = 0;
    /// The data set of the same name becomes the active one.
    virtual void SelectVirtualMemory(const IVirtualMemory& memory) = 0;
    /// Throws while none is active. Call it again for each task, as the active data set may change.
    virtual IVirtualMemory& GetActiveVirtualMemory() const = 0;
    virtual DataSetId GetActiveDataSetId() const = 0;

    virtual Threading::CCriticalSection* GetLock() = 0;
    virtual bool IsModified(DataSetId id) const = 0;
};
