#include "ui/common/shell/ControlLibrary.h"

#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"

HRESULT GetControlClass(const ControlIdentity& identity, ObjectCreator creator, const Guid& classId, const Guid& iid,
                        void** object)
{
    if (classId != identity.classId)
        return CLASS_E_CLASSNOTAVAILABLE;
    return MakeCom<ClassFactory>(creator)->QueryInterface(iid, object);
}

HRESULT RegisterControl(const ControlIdentity& identity, const void* function)
try {
    const std::u16string progId(identity.progId);
    ClassRegistry::Instance().Register({
        .classId = identity.classId,
        .name = progId + u" Class",
        .progId = progId + u".1",
        .versionIndependentProgId = progId,
        .library = GetModulePath(function),
        .categories = {},
    });
    return S_OK;
} catch (const std::exception&) {
    return E_FAIL;
}

HRESULT UnregisterControl(const ControlIdentity& identity)
try {
    ClassRegistry::Instance().Unregister(identity.classId);
    return S_OK;
} catch (const std::exception&) {
    return E_FAIL;
}
