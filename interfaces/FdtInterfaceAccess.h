#pragma once

#include "interfaces/fdt/DtmAuditTrailEvents.h"
#include "interfaces/fdt/DtmEvents.h"
#include "interfaces/fdt/DtmEvents2.h"
#include "interfaces/fdt/DtmScanResultEvents.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "interfaces/fdt/FdtContainer.h"
#include "platform/com/ComPtr.h"

/// Returns the frame's interfaces in a form that the calling thread may use, or null when the frame has supplied none.
///
/// Ask again for every use, as the frame may replace them.
class IFdtInterfaceAccess
{
public:
    virtual ~IFdtInterfaceAccess() = default;

    virtual ComPtr<IFdtCommunication> GetFdtCommunication() = 0;
    virtual ComPtr<IFdtContainer> GetFdtContainer() = 0;
    virtual ComPtr<IDtmEvents> GetDtmEvents() = 0;
    virtual ComPtr<IDtmEvents2> GetDtmEvents2() = 0;
    virtual ComPtr<IDtmScanResultEvents> GetDtmScanResultEvents() = 0;
    virtual ComPtr<IDtmAuditTrailEvents> GetDtmAuditTrailEvents() = 0;
};
