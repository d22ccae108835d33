// An engineering tool looks for these functions in the library.

#include "core/DTMCore.h"
#include "platform/com/ClassFactory.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"

extern "C" HRESULT DllGetClassObject(const Guid& classId, const Guid& iid, void** object)
{
    if (classId != CDTMCore::ClassId)
        return CLASS_E_CLASSNOTAVAILABLE;
    return MakeCom<ClassFactory>(CDTMCore::Create)->QueryInterface(iid, object);
}

extern "C" HRESULT DllCanUnloadNow()
{
    return CDeviceWorker::Exist() ? S_FALSE : S_OK;
}

extern "C" HRESULT DllRegisterServer()
try {
    ClassRegistry::Instance().Register({
        .classId = CDTMCore::ClassId,
        .name = u"DTMCore Class",
        .progId = u"VarnetZorvikQ50.DTMCore.1",
        .versionIndependentProgId = u"VarnetZorvikQ50.DTMCore",
        .library = GetModulePath(reinterpret_cast<const void*>(&DllRegisterServer)),
        .categories = {IDtm::Category, u"036D1491-387B-11D4-86E1-00E0987270B9"_guid},
    });
    return S_OK;
} catch (const std::exception&) {
    return E_FAIL;
}

extern "C" HRESULT DllUnregisterServer()
try {
    ClassRegistry::Instance().Unregister(CDTMCore::ClassId);
    return S_OK;
} catch (const std::exception&) {
    return E_FAIL;
}
