#pragma once

#include "interfaces/FdtEnumerations.h"

#include <atomic>
#include <string>

class CDeviceType;
class IDTMStatus;

/// Gives access to what is stored of every instance, whatever its device: the device type, the state of the data set,
/// and whether the device holds changes of its own.
class CInternalPersistenceAdapter
{
public:
    CInternalPersistenceAdapter(IDTMStatus& status, CDeviceType& deviceType);

    bool IsDirty() const;
    void SetDirty() { m_isDirty = true; }
    void ClearDirty();

    std::u16string GetDeviceTypeXml() const;
    void AdoptDeviceType(const CDeviceType& deviceType);
    bool IsDeviceTypeEmpty() const;

    Fdt::DataSetState GetDataSetState() const;
    void SetDataSetState(Fdt::DataSetState state);
    bool GetModifiedInDevice() const;
    void SetModifiedInDevice(bool modified);

private:
    IDTMStatus& m_status;
    CDeviceType& m_deviceType;
    std::atomic<bool> m_isDirty = true;
};
