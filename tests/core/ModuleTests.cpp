#include "interfaces/DTMCore.h"
#include "interfaces/fdt/Dtm.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "platform/com/ClassRegistry.h"
#include "platform/threads/Apartment.h"
#include "tests/core/TestMachine.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

namespace {

constexpr Guid DtmCategory = u"036D1490-387B-11D4-86E1-00E0987270B9"_guid;
const std::filesystem::path Library = GetModulePath(&DtmCategory).parent_path() / "libVarnetZorvikQ50.so";

/// Works with the library as an engineering tool does, which shares nothing with it but the platform.
class ModuleTests : public testing::Test
{
protected:
    ModuleTests() { ClassRegistry::Instance().SetFile(TestMachine().root.Path() / "classes"); }

    static HRESULT Call(const char* entry)
    {
        void* const library = dlopen(Library.c_str(), RTLD_NOW | RTLD_LOCAL);
        EXPECT_TRUE(library) << dlerror();
        return reinterpret_cast<HRESULT (*)()>(dlsym(library, entry))();
    }

private:
    const Threading::ApartmentScope m_apartment;
};

} // namespace

TEST_F(ModuleTests, InstalledClassIsFoundUntilItIsRemoved)
{
    const ClassRegistry& registry = ClassRegistry::Instance();
    EXPECT_EQ(Call("DllRegisterServer"), S_OK);
    const auto installed = registry.Find(u"VarnetZorvikQ50.DTMCore");
    ASSERT_TRUE(installed);
    EXPECT_EQ(installed->classId, u"6B217CE4-2312-4405-8085-552215520F6D"_guid);
    EXPECT_EQ(installed->library, Library);
    EXPECT_EQ(registry.Find(u"VarnetZorvikQ50.DTMCore.1"), installed);
    EXPECT_EQ(registry.FindCategory(DtmCategory).size(), 1u);

    EXPECT_EQ(Call("DllUnregisterServer"), S_OK);
    EXPECT_FALSE(registry.Find(u"VarnetZorvikQ50.DTMCore"));
}

TEST_F(ModuleTests, LibraryIsInUseWhileAnInstanceLives)
{
    Call("DllRegisterServer");
    const Guid classId = ClassRegistry::Instance().FindCategory(DtmCategory).front().classId;
    EXPECT_EQ(Call("DllCanUnloadNow"), S_OK);
    {
        const auto core = ClassRegistry::Instance().CreateInstance<IDTMCore>(classId);
        EXPECT_TRUE(core.Query<IDtm>());
        EXPECT_TRUE(core.Query<IPersistStreamInit>());
        EXPECT_EQ(core.Query<IUnknown>(), core);
        EXPECT_EQ(Call("DllCanUnloadNow"), S_FALSE);
    }
    EXPECT_EQ(Call("DllCanUnloadNow"), S_OK);
}
