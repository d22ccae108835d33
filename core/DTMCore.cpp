#include "core/DTMCore.h"

#include "framework/hart/CommunicationEventsProxy.h"
#include "platform/files/Paths.h"
#include "runtime/BaseException.h"

#include <atomic>

namespace {

std::atomic<int> instanceCount = 0;

} // namespace

CDTMCore::CDTMCore()
{
    ++instanceCount;
}

CDTMCore::~CDTMCore()
{
    Terminate();
    --instanceCount;
}

bool CDTMCore::HasInstances()
{
    return instanceCount > 0;
}

HRESULT CDTMCore::Create(const Guid& iid, void** object)
try {
    CCommunicationEventsProxy::Register();
    const ComPtr<CDTMCore> core = MakeCom<CDTMCore>();
    if (!core->OnFinalConstruct(GetModuleDirectory(&instanceCount)))
        return E_FAIL;
    return core->QueryInterface(iid, object);
} catch (...) {
    LogCurrentException({}, SourceLocation(u"CDTMCore::Create"));
    return E_FAIL;
}
