// A library as others would install it: it shares nothing with the test but the platform.

#include "platform/com/ClassFactory.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "tests/platform/com/Greeter.h"

namespace {

// Its answer differs from that of the class built into the test, so the greeting tells which one
// was created.
class Greeter : public ComObject<IGreeter>
{
public:
    HRESULT Greet(Text* greeting) override
    {
        *greeting = u"loaded";
        return S_OK;
    }
};

} // namespace

extern "C" HRESULT DllGetClassObject(const Guid& classId, const Guid& iid, void** object)
{
    if (classId != LoadedGreeter)
        return CLASS_E_CLASSNOTAVAILABLE;
    // QueryInterface gives the caller a reference of its own; the one held here ends with the
    // statement.
    return MakeCom<ClassFactory>(CreateObject<Greeter>)->QueryInterface(iid, object);
}

extern "C" HRESULT DllRegisterServer()
{
    // The path is found by an address, so the library can register itself wherever it was loaded
    // from.
    ClassRegistry::Instance().Register({.classId = LoadedGreeter,
                                        .name = u"",
                                        .progId = u"",
                                        .versionIndependentProgId = u"",
                                        .library = GetModulePath(&LoadedGreeter),
                                        .categories = {}});
    return S_OK;
}
