// A driver as others would install it: it shares nothing with the frame but the platform.

#include "framework/DTMBase.h"
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "platform/com/ClassFactory.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"

namespace {

constexpr Guid ClassId = u"22222222-0000-4000-8000-0000000000D1"_guid;

// IDtmOnlineParameter stands beside ComObjectOn, not in its list, so the object has a second base
// with its own QueryInterface, AddRef and Release. The three overrides below lead both bases to
// the one reference count of ComObjectOn.
class TestDriver final : public ComObjectOn<CDTMBase, IDtm, IDtmInformation, IDtmParameter, IPersistStreamInit>,
                         public IDtmOnlineParameter
{
public:
    // Initialize runs in the body, when the bases are complete, so virtual calls made from it
    // reach the overrides of this class. Terminate runs in the destructor for the same reason,
    // before the bases are destroyed.
    TestDriver() { Initialize(); }
    ~TestDriver() override { Terminate(); }

    HRESULT QueryInterface(const Guid& iid, void** object) override
    {
        if (iid != IDtmOnlineParameter::Iid)
            return ComObjectOn::QueryInterface(iid, object);
        *object = static_cast<IDtmOnlineParameter*>(this);
        // The pointer handed out is a reference that the caller must release.
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() override { return ComObjectOn::AddRef(); }
    std::uint32_t Release() override { return ComObjectOn::Release(); }

    Text Callback_GetInformation() override
    {
        return u"<FDT xmlns=\"x-schema:DTMInformationSchema.xml\" "
               u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmInfo>"
               u"<FDTVersion major=\"1\" minor=\"2\"/><fdt:VersionInformation name=\"Test\"/><DtmDeviceTypes>"
               u"<fdt:DtmDeviceType><fdt:VersionInformation name=\"Valve\"/></fdt:DtmDeviceType></DtmDeviceTypes>"
               u"</DtmInfo></FDT>";
    }
    bool Callback_IsDeviceTypeSupported(const CDeviceType&) override { return true; }
    bool Callback_SetCommunication() override { return static_cast<bool>(GetInterfaceAccess().GetFdtCommunication()); }

    // The upload is over before the call returns: the frame gets the finished signal first, and
    // the accepted flag after it. The data set stays locked until the call that gives the signal
    // has returned.
    HRESULT UploadRequest(const Text& invokeId, const Text&, VariantBool* accepted) override
    {
        GetNotification().SignalProgress(u"Reading", 50, true);
        GetPersistenceManager().LockDataSet();
        GetNotification().SignalUploadFinished(invokeId, true);
        GetPersistenceManager().UnlockDataSet();
        *accepted = VARIANT_TRUE;
        return S_OK;
    }
    // Like an upload, it finishes inside the call, but without progress or a lock.
    HRESULT DownloadRequest(const Text& invokeId, const Text&, VariantBool* accepted) override
    {
        GetNotification().SignalDownloadFinished(invokeId, true);
        *accepted = VARIANT_TRUE;
        return S_OK;
    }
    HRESULT CancelAction(const Text&, VariantBool*) override { return E_NOTIMPL; }
};

} // namespace

extern "C" HRESULT DllGetClassObject(const Guid& classId, const Guid& iid, void** object)
{
    if (classId != ClassId)
        return CLASS_E_CLASSNOTAVAILABLE;
    return MakeCom<ClassFactory>(CreateObject<TestDriver>)->QueryInterface(iid, object);
}

extern "C" HRESULT DllRegisterServer()
{
    // The address of ClassId lies in this module, and so leads GetModulePath to the library that
    // holds the class.
    ClassRegistry::Instance().Register({.classId = ClassId,
                                        .name = u"",
                                        .progId = u"Test.Driver.1",
                                        .versionIndependentProgId = u"Test.Driver",
                                        .library = GetModulePath(&ClassId),
                                        .categories = {IDtm::Category}});
    return S_OK;
}
