#pragma once

#include "core/DTMCoreImpl.h"
#include "interfaces/DTMCore.h"
#include "platform/com/ComObject.h"

/// An engineering tool creates one object of this class for each device.
class CDTMCore final
    : public ComObjectOn<CDTMCoreImpl, IDTMCore, IDtm, IDtmActiveXInformation, IDTMBaseServices, IDtmInformation,
                         IDtmParameter, IFdtEvents, IPersistStreamInit, IDtmChannel, IDtmOnlineParameter,
                         IDtmDocumentation, IFdtCommunicationEvents, IParameterAccess, IUserInteraction,
                         IMethodInteraction, IDtmInformation2, IObserveUIAccess>
{
public:
    static constexpr Guid ClassId = CDTMCoreImpl::ClassId;

    /// Creates an object that is ready for the frame. Returns E_FAIL when it can't be created.
    static HRESULT Create(const Guid& iid, void** object);

    ~CDTMCore() override;
};
