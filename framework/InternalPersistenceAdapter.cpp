#include "framework/InternalPersistenceAdapter.h"

#include "framework/DeviceType.h"
#include "interfaces/DTMStatus.h"

CInternalPersistenceAdapter::CInternalPersistenceAdapter(IDTMStatus& status, CDeviceType& deviceType)
    : m_status(status), m_deviceType(deviceType)
{
}

bool CInternalPersistenceAdapter::IsDirty() const
{
    return m_isDirty || m_deviceType.IsDirty();
}

void CInternalPersistenceAdapter::ClearDirty()
{
    m_isDirty = false;
    m_deviceType.ClearDirty();
}

std::u16string CInternalPersistenceAdapter::GetDeviceTypeXml() const
{
    return m_deviceType.WriteToXML();
}

void CInternalPersistenceAdapter::AdoptDeviceType(const CDeviceType& deviceType)
{
    m_deviceType = deviceType;
}

bool CInternalPersistenceAdapter::IsDeviceTypeEmpty() const
{
    return m_deviceType.IsEmpty();
}

Fdt::DataSetState CInternalPersistenceAdapter::GetDataSetState() const
{
    return m_status.GetDataSetState();
}

void CInternalPersistenceAdapter::SetDataSetState(Fdt::DataSetState state)
{
    m_status.SetDataSetState(state);
}

bool CInternalPersistenceAdapter::GetModifiedInDevice() const
{
    return m_status.IsModifiedInDevice();
}

void CInternalPersistenceAdapter::SetModifiedInDevice(bool modified)
{
    m_status.SetIsModifiedInDevice(modified);
}
