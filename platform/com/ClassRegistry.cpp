#include "platform/com/ClassRegistry.h"

#include "platform/files/AtomicFile.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <cstdlib>
#include <dlfcn.h>
#include <fstream>
#include <sstream>

namespace {

// The file holds a block for each class: its identifier as a heading, then lines like "library=/usr/lib/libthing.so".
constexpr std::string_view Name = "name";
constexpr std::string_view ProgId = "progId";
constexpr std::string_view VersionIndependentProgId = "versionIndependentProgId";
constexpr std::string_view Library = "library";
constexpr std::string_view Category = "category";

std::filesystem::path DefaultFile()
{
    if (const char* file = std::getenv("ZVQ50_CLASS_REGISTRY"))
        return file;
    return GetHostSystem().GetFolder(KnownFolder::CommonData) / "zvq50/classes";
}

void ReadValue(std::string_view line, RegisteredClass& target)
{
    const std::size_t end = line.find('=');
    if (end == std::string_view::npos)
        return;
    const std::string_view key = line.substr(0, end);
    const std::string_view value = line.substr(end + 1);
    if (key == Name)
        target.name = FromUtf8(value);
    else if (key == ProgId)
        target.progId = FromUtf8(value);
    else if (key == VersionIndependentProgId)
        target.versionIndependentProgId = FromUtf8(value);
    else if (key == Library)
        target.library = value;
    else if (key == Category)
        target.categories.push_back(Guid::Parse(FromUtf8(value)).value_or(Guid{}));
}

void Write(std::ostream& content, const RegisteredClass& entry)
{
    const auto writeLine = [&](std::string_view key, std::string_view value) {
        content << key << '=' << value << '\n';
    };
    content << ToUtf8(entry.classId.ToString()) << '\n';
    writeLine(Name, ToUtf8(entry.name));
    writeLine(ProgId, ToUtf8(entry.progId));
    writeLine(VersionIndependentProgId, ToUtf8(entry.versionIndependentProgId));
    writeLine(Library, entry.library.native());
    for (const Guid& category : entry.categories)
        writeLine(Category, ToUtf8(category.ToString()));
}

template <typename Function>
Function* LoadEntry(const std::filesystem::path& library, const char* name)
{
    // All such libraries export the same names, so these must stay local. A library stays loaded until the process
    // ends: its threads may still run its code after its last object has gone.
    void* const module = dlopen(library.c_str(), RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE);
    if (!module)
        throw ComError(CO_E_DLLNOTFOUND, FromUtf8(dlerror()));

    const auto entry = reinterpret_cast<Function*>(dlsym(module, name));
    if (!entry)
        throw ComError(CO_E_ERRORINDLL, FromUtf8(dlerror()));
    return entry;
}

ComPtr<IClassFactory> LoadFactory(const std::filesystem::path& library, const Guid& classId)
{
    using GetClassObject = HRESULT(const Guid& classId, const Guid& iid, void** object);
    void* factory = nullptr;
    ThrowIfFailed(LoadEntry<GetClassObject>(library, "DllGetClassObject")(classId, IClassFactory::Iid, &factory));
    return ComPtr<IClassFactory>::Attach(static_cast<IClassFactory*>(factory));
}

} // namespace

ClassRegistry::ClassRegistry() : m_file(DefaultFile()) {}

ClassRegistry& ClassRegistry::Instance()
{
    // This is never destroyed, as threads may still use it while the process ends.
    static ClassRegistry& registry = *new ClassRegistry;
    return registry;
}

void ClassRegistry::SetFile(std::filesystem::path file)
{
    const std::lock_guard lock(m_lock);
    m_file = std::move(file);
}

void ClassRegistry::Register(const RegisteredClass& newClass)
{
    Replace(newClass.classId, &newClass);
}

void ClassRegistry::Unregister(const Guid& classId)
{
    Replace(classId, nullptr);
}

void ClassRegistry::RegisterLibrary(const std::filesystem::path& library)
{
    ThrowIfFailed(LoadEntry<HRESULT()>(library, "DllRegisterServer")());
}

void ClassRegistry::Replace(const Guid& classId, const RegisteredClass* newClass)
{
    const std::lock_guard lock(m_lock);
    std::vector<RegisteredClass> classes = Read();
    std::erase_if(classes, [&](const RegisteredClass& entry) { return entry.classId == classId; });
    if (newClass)
        classes.push_back(*newClass);

    std::ostringstream content;
    for (const RegisteredClass& entry : classes)
        Write(content, entry);
    std::filesystem::create_directories(m_file.parent_path());
    WriteFileAtomically(m_file, content.str());
}

std::vector<RegisteredClass> ClassRegistry::Read() const
{
    std::vector<RegisteredClass> classes;
    std::ifstream file(m_file);
    for (std::string line; std::getline(file, line);) {
        if (line.find('=') == std::string::npos)
            classes.emplace_back().classId = Guid::Parse(FromUtf8(line)).value_or(Guid{});
        else if (!classes.empty())
            ReadValue(line, classes.back());
    }
    // A damaged heading loses only its own class.
    std::erase_if(classes, [](const RegisteredClass& entry) { return entry.classId.IsNull(); });
    return classes;
}

std::vector<RegisteredClass> ClassRegistry::FindAll(const std::function<bool(const RegisteredClass&)>& matches) const
{
    const std::lock_guard lock(m_lock);
    std::vector<RegisteredClass> classes = Read();
    std::erase_if(classes, std::not_fn(matches));
    return classes;
}

std::optional<RegisteredClass> ClassRegistry::Find(const Guid& classId) const
{
    const auto found = FindAll([&](const RegisteredClass& entry) { return entry.classId == classId; });
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::optional<RegisteredClass> ClassRegistry::Find(std::u16string_view progId) const
{
    // The class that was registered last is the newest.
    const auto found = FindAll([&](const RegisteredClass& entry) {
        return entry.progId == progId || entry.versionIndependentProgId == progId;
    });
    return found.empty() ? std::nullopt : std::optional(found.back());
}

std::vector<RegisteredClass> ClassRegistry::FindCategory(const Guid& category) const
{
    return FindAll([&](const RegisteredClass& entry) { return std::ranges::count(entry.categories, category) > 0; });
}

void ClassRegistry::AddBuiltIn(const Guid& classId, ObjectCreator creator)
{
    const std::lock_guard lock(m_lock);
    m_builtIn[classId] = creator;
}

void* ClassRegistry::CreateInstance(const Guid& classId, const Guid& iid)
{
    const ComPtr<IClassFactory> factory = GetFactory(classId);
    void* object = nullptr;
    ThrowIfFailed(factory->CreateInstance(nullptr, iid, &object));
    return object;
}

ComPtr<IClassFactory> ClassRegistry::GetFactory(const Guid& classId) const
{
    {
        const std::lock_guard lock(m_lock);
        if (const auto builtIn = m_builtIn.find(classId); builtIn != m_builtIn.end())
            return MakeCom<ClassFactory>(builtIn->second);
    }
    const auto entry = Find(classId);
    if (!entry)
        throw ComError(REGDB_E_CLASSNOTREG);
    return LoadFactory(entry->library, classId);
}
