#include "core/DTMCore.h"

#include "framework/hart/CommunicationEventsProxy.h"
#include "platform/files/Paths.h"
#include "runtime/BaseException.h"

CDTMCore::~CDTMCore()
{
    Terminate();
}

HRESULT CDTMCore::Create(const Guid& iid, void** object)
try {
    CCommunicationEventsProxy::Register();
    const ComPtr<CDTMCore> core = MakeCom<CDTMCore>();
    if (!core->OnFinalConstruct(GetModuleDirectory(reinterpret_cast<const void*>(&CDTMCore::Create))))
        return E_FAIL;
    return core->QueryInterface(iid, object);
} catch (...) {
    LogCurrentException({});
    return E_FAIL;
}
