#include "device_model/services/HartConnection.h"

#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "interfaces/HartAccess.h"
#include "runtime/BaseException.h"

CAutoHARTAccessRelease::CAutoHARTAccessRelease(IHartAccess& access, IParameters& parameters,
                                               std::chrono::milliseconds timeout)
    : m_access(access)
{
    if (!access.ObtainOwnership(timeout))
        throw CBaseException(u"Timeout on Device Access object occured.", Text());
    if (access.IsConnected())
        return;

    try {
        parameters.GetVirtualMemory(DataSetId::Online).ForgetDeviceValues();
        access.Connect();
    } catch (...) {
        access.ReleaseOwnership();
        throw;
    }
}

CAutoHARTAccessRelease::~CAutoHARTAccessRelease()
{
    m_access.ReleaseOwnership();
}
