// The entry points of a control library. Each library compiles its own copy.

#include "platform/com/ClassFactory.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "ui/common/shell/ControlLibrary.h"

namespace {

HRESULT CreateControl(const Guid& iid, void** object)
{
    const ControlLibrary& library = GetControlLibrary();
    return MakeCom<CUICtrl>(library.identity, library.makeEditModel())->QueryInterface(iid, object);
}

} // namespace

extern "C" HRESULT DllGetClassObject(const Guid& classId, const Guid& iid, void** object)
{
    if (classId != GetControlLibrary().identity.classId)
        return CLASS_E_CLASSNOTAVAILABLE;
    return MakeCom<ClassFactory>(CreateControl)->QueryInterface(iid, object);
}

/// Control libraries are never unloaded.
extern "C" HRESULT DllCanUnloadNow()
{
    return S_FALSE;
}

extern "C" HRESULT DllRegisterServer()
try {
    const ControlIdentity& control = GetControlLibrary().identity;
    const std::u16string progId(control.progId);
    ClassRegistry::Instance().Register({
        .classId = control.classId,
        .name = std::u16string(GetControlLibrary().className),
        .progId = progId + u".1",
        .versionIndependentProgId = progId,
        .library = GetModulePath(reinterpret_cast<const void*>(&DllRegisterServer)),
        .categories = {},
    });
    return S_OK;
} catch (const std::exception&) {
    return E_FAIL;
}

extern "C" HRESULT DllUnregisterServer()
try {
    ClassRegistry::Instance().Unregister(GetControlLibrary().identity.classId);
    return S_OK;
} catch (const std::exception&) {
    return E_FAIL;
}
