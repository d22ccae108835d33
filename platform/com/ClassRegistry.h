#pragma once

#include "platform/com/ClassFactory.h"

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

/// Describes a class that a library offers to others.
struct RegisteredClass
{
    Guid classId;
    /// This name is shown to people.
    std::u16string name;
    /// Programs use this name. It ends with the version of the class: "VarnetZorvikQ50.DTMCore.1".
    std::u16string progId;
    /// This is the same name without the version. It stands for the newest version.
    std::u16string versionIndependentProgId;
    std::filesystem::path library;
    std::vector<Guid> categories;

    friend bool operator==(const RegisteredClass&, const RegisteredClass&) = default;
};

/// Knows which library holds which class, and creates their objects. Any thread may use it.
///
/// The classes are listed in a small text file. The environment variable ZVQ50_CLASS_REGISTRY can name it; otherwise it
/// is `zvq50/classes` in the user's data folder. A library adds its classes when it is installed.
class ClassRegistry
{
public:
    static ClassRegistry& Instance();

    /// Lets tests use a file of their own.
    void SetFile(std::filesystem::path file);

    /// Replaces an earlier entry of the class. Throws a `std::filesystem::filesystem_error` when the file can't be
    /// written.
    void Register(const RegisteredClass& newClass);
    void Unregister(const Guid& classId);
    /// Makes a library register its classes, as an installer does. Throws a `ComError` when it fails.
    static void RegisterLibrary(const std::filesystem::path& library);

    std::optional<RegisteredClass> Find(const Guid& classId) const;
    /// Finds a class by either of its two names.
    std::optional<RegisteredClass> Find(std::u16string_view progId) const;
    std::vector<RegisteredClass> FindCategory(const Guid& category) const;

    /// Adds a class that is part of this process and needs no library. It takes precedence over a registered one.
    void AddBuiltIn(const Guid& classId, ObjectCreator creator);

    /// Throws a `ComError` when there is no such class, or its library fails.
    template <typename Interface>
    ComPtr<Interface> CreateInstance(const Guid& classId)
    {
        return ComPtr<Interface>::Attach(static_cast<Interface*>(CreateInstance(classId, Interface::Iid)));
    }

private:
    ClassRegistry();

    void* CreateInstance(const Guid& classId, const Guid& iid);
    ComPtr<IClassFactory> GetFactory(const Guid& classId) const;
    std::vector<RegisteredClass> FindAll(const std::function<bool(const RegisteredClass&)>& matches) const;
    std::vector<RegisteredClass> Read() const;
    void Replace(const Guid& classId, const RegisteredClass* newClass);

    mutable std::mutex m_lock;
    std::filesystem::path m_file;
    std::map<Guid, ObjectCreator> m_builtIn;
};
