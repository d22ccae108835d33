#pragma once

#include "framework/PersistenceManager.h"

/// Locks the data set of an instance until the end of the scope. The lock may be refused, so check it.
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
