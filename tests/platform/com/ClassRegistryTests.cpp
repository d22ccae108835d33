/*
 * Checks that the class registry keeps classes in its file, finds them by id, name and category,
 * and creates objects from a library or from built-in functions. The registry is shared by the
 * whole process, so the fixture points it to a file in a new folder for each test.
 */
#include "platform/com/ClassRegistry.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/platform/com/Greeter.h"

#include <fstream>
#include <gmock/gmock.h>

using namespace testing;

namespace {

class Greeter : public ComObject<IGreeter>
{
public:
    HRESULT Greet(Text* greeting) override
    {
        *greeting = u"built in";
        return S_OK;
    }
};

constexpr Guid Category = u"22222222-0000-4000-8000-0000000000CA"_guid;

// The name has an equals sign and letters beyond ASCII, which the key=value lines of the file have
// to give back unchanged.
const RegisteredClass Loaded = {
    .classId = LoadedGreeter,
    .name = u"Gr\u00FC\u00DFer = greeter",
    .progId = u"Tests.Greeter.2",
    .versionIndependentProgId = u"Tests.Greeter",
    .library = CLASS_LIBRARY,
    .categories = {Category, IGreeter::Iid},
};

class ClassRegistryTests : public Test
{
protected:
    ClassRegistryTests() { m_registry.SetFile(m_file); }

    // Turns the error of a failed creation into its result, so that tests can compare the reason.
    HRESULT CreationResult(const Guid& classId)
    {
        try {
            m_registry.CreateInstance<IGreeter>(classId);
        } catch (const ComError& error) {
            return error.Result();
        }
        return S_OK;
    }

    const TemporaryFolder m_folder;
    // The folder "new" doesn't exist yet; registering has to create it.
    const std::filesystem::path m_file = m_folder.Path() / "new" / "classes";
    ClassRegistry& m_registry = ClassRegistry::Instance();
};

TEST_F(ClassRegistryTests, KeepsWhatWasRegistered)
{
    EXPECT_EQ(m_registry.Find(Loaded.classId), std::nullopt);
    RegisteredClass older = Loaded;
    older.classId.data1 = 1;
    older.progId = u"Tests.Greeter.1";
    older.categories.clear();
    m_registry.Register(older);
    m_registry.Register(Loaded);
    // Registering again replaces the entry; the category below must list the class once.
    m_registry.Register(Loaded);

    EXPECT_EQ(m_registry.Find(Loaded.classId), Loaded);
    EXPECT_EQ(m_registry.Find(u"Tests.Greeter.1"), older);
    EXPECT_EQ(m_registry.Find(u"Tests.Greeter"), Loaded) << "the newest";
    EXPECT_THAT(m_registry.FindCategory(Category), ElementsAre(Loaded));

    // The name without a version falls back to the class that is left.
    m_registry.Unregister(Loaded.classId);
    EXPECT_EQ(m_registry.Find(u"Tests.Greeter"), older);
}

TEST_F(ClassRegistryTests, ADamagedHeadingCostsItsClassAlone)
{
    m_registry.Register(Loaded);
    // The heading lacks its closing brace. The name below it must neither go to the class before
    // nor hide it.
    std::ofstream(m_file, std::ios::app) << "{2222\nprogId=Tests.Greeter\n\n";
    EXPECT_EQ(m_registry.Find(u"Tests.Greeter"), Loaded);
}

TEST_F(ClassRegistryTests, CreatesObjects)
{
    m_registry.Register(Loaded);
    Text greeting;
    m_registry.CreateInstance<IGreeter>(Loaded.classId)->Greet(&greeting);
    EXPECT_EQ(greeting, u"loaded");

    constexpr Guid builtIn = u"22222222-0000-4000-8000-0000000000C2"_guid;
    m_registry.AddBuiltIn(builtIn, CreateObject<Greeter>);
    m_registry.CreateInstance<IGreeter>(builtIn)->Greet(&greeting);
    EXPECT_EQ(greeting, u"built in");
    // The class exists but lacks this interface, which has to throw and not give an empty pointer.
    EXPECT_THROW(m_registry.CreateInstance<IClassFactory>(builtIn), ComError);
}

TEST_F(ClassRegistryTests, HasALibraryRegisterItself)
{
    ClassRegistry::RegisterLibrary(CLASS_LIBRARY);
    Text greeting;
    m_registry.CreateInstance<IGreeter>(LoadedGreeter)->Greet(&greeting);
    EXPECT_EQ(greeting, u"loaded");
    EXPECT_THROW(ClassRegistry::RegisterLibrary("/nowhere/libnothing.so"), ComError);
}

TEST_F(ClassRegistryTests, SaysWhyThereIsNoObject)
{
    EXPECT_EQ(CreationResult(Loaded.classId), REGDB_E_CLASSNOTREG);

    RegisteredClass broken = Loaded;
    broken.library = "/nowhere/libnothing.so";
    m_registry.Register(broken);
    EXPECT_EQ(CreationResult(broken.classId), CO_E_DLLNOTFOUND);

    // The library loads this time, but its DllGetClassObject knows only LoadedGreeter and turns
    // the changed id away. Its own result has to reach the caller.
    broken.classId.data1 = 1;
    broken.library = Loaded.library;
    m_registry.Register(broken);
    EXPECT_EQ(CreationResult(broken.classId), CLASS_E_CLASSNOTAVAILABLE);
}

} // namespace
