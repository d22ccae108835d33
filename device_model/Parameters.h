#pragma once

#include "device_model/IParameters.h"

#include <atomic>
#include <map>

class CParameters final : public IParameters
{
public:
    bool AddVirtualMemory(IVirtualMemory& memory, DataSetId id) override;
    IVirtualMemory& GetVirtualMemory(DataSetId id) const override;
    void SetActiveVirtualMemory(DataSetId id) override;
    void SelectVirtualMemory(const IVirtualMemory& memory) override;
    IVirtualMemory& GetActiveVirtualMemory() const override;
    DataSetId GetActiveDataSetId() const override;
    Threading::CCriticalSection* GetLock() override { return &m_lock; }
    bool IsModified(DataSetId id) const override;

private:
    Threading::CCriticalSection m_lock;
    std::map<DataSetId, IVirtualMemory*> m_memories;
    std::atomic<IVirtualMemory*> m_active = nullptr;
};
