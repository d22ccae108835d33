#include "device_model/services/HartConnection.h"

#include "interfaces/HartAccess.h"
#include "runtime/BaseException.h"

CAutoHARTAccessRelease::CAutoHARTAccessRelease(IHartAccess& access, std::chrono::milliseconds timeout)
    : m_access(access)
{
    if (!access.ObtainOwnership(timeout))
        throw CBaseException(u"Timeout on Device Access object occured.", Text());
    if (access.IsConnected())
        return;

    try {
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
