#pragma once

#include "interfaces/fdt/DtmAuditTrailEvents.h"
#include "interfaces/fdt/DtmEvents.h"
#include "interfaces/fdt/DtmEvents2.h"
#include "interfaces/fdt/DtmScanResultEvents.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "interfaces/fdt/FdtContainer.h"
#include "platform/com/ComPtr.h"

/// The frame's interfaces for the calling thread; empty when the frame has given none.
///
/// Ask anew for every use: the frame may change them.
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
