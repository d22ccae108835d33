#pragma once

#include "framework/PersistenceManager.h"

/// One level of the lock on an instance's data set, to the end of the scope. It may be refused.
class CDataSetLock
{
public:
    explicit CDataSetLock(CPersistenceManager& persistence)
        : m_persistence(persistence), m_isGranted(persistence.LockDataSet())
    {
    }
    ~CDataSetLock()
    {
        if (m_isGranted)
            m_persistence.UnlockDataSet();
    }
    CDataSetLock(const CDataSetLock&) = delete;
    CDataSetLock& operator=(const CDataSetLock&) = delete;

    explicit operator bool() const { return m_isGranted; }

private:
    CPersistenceManager& m_persistence;
    const bool m_isGranted;
};
