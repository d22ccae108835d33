// What an engineering tool finds in the library.

#include "interfaces/ui/UserInterfaces.h"
#include "ui/common/shell/ControlLibrary.h"
#include "ui/compare/EditModel.h"

namespace {

constexpr ControlIdentity Control{u"4e4ab31c-e6ec-49ba-b805-e6c1cb03b1dd"_guid, CompareControl};

HRESULT CreateControl(const Guid& iid, void** object)
{
    return MakeCom<CUICtrl>(Control, std::make_unique<Compare::CEditModel>())->QueryInterface(iid, object);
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
