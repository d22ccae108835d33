// What an engineering tool finds in the library.

#include "interfaces/ui/UserInterfaces.h"
#include "ui/common/shell/ControlLibrary.h"
#include "ui/offline/EditModel.h"

namespace {

constexpr ControlIdentity Control{u"9eb10e17-b8fd-4e70-b9d3-54c87c1ff022"_guid, OfflineControl};

HRESULT CreateControl(const Guid& iid, void** object)
{
    return MakeCom<CUICtrl>(Control, std::make_unique<Offline::CEditModel>())->QueryInterface(iid, object);
}

} // namespace

extern "C" HRESULT DllGetClassObject(const Guid& classId, const Guid& iid, void** object)
{
    return GetControlClass(Control, CreateControl, classId, iid, object);
}

/// The library stays loaded anyway.
extern "C" HRESULT DllCanUnloadNow()
{
    return S_FALSE;
}

extern "C" HRESULT DllRegisterServer()
{
    return RegisterControl(Control, reinterpret_cast<const void*>(&DllRegisterServer));
}

extern "C" HRESULT DllUnregisterServer()
{
    return UnregisterControl(Control);
}
