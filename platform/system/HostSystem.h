#pragma once

#include "platform/threads/Clock.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

enum class KnownFolder
{
    /// This folder is for settings and logs that follow the user to other machines.
    RoamingData,
    /// This folder is for temporary files of the user on this machine.
    LocalData,
    /// This folder is for files that all instances share.
    CommonData,
    Documents,
};

enum class SystemFamily
{
    WindowsNt,
    OtherWindows,
    OtherSystem,
};

enum class ProcessorArchitecture
{
    X86,
    X64,
    Other,
};

struct SystemVersion
{
    SystemFamily family = SystemFamily::OtherSystem;
    /// Systems other than Windows give themselves this name.
    std::u16string name;
    int major = 0;
    int minor = 0;
    int build = 0;
    std::u16string servicePack;
    ProcessorArchitecture architecture = ProcessorArchitecture::Other;
    bool isWorkstation = true;
    bool isPersonalEdition = false;
    bool isServerRelease2 = false;
    /// This is the product type of a Windows edition.
    std::uint32_t edition = 0;
};

/// Offers services of the operating system. A test can replace them.
class HostSystem
{
public:
    virtual ~HostSystem() = default;

    /// The folder may not exist yet.
    virtual std::filesystem::path GetFolder(KnownFolder folder) const;

    virtual SystemVersion GetVersion() const;

    /// Runs a program and waits until it ends, or kills it when the time is up. Returns its exit code, which is above
    /// 128 when a signal ended it, or nothing when it could not be started. The code is 0 when this process ignores the
    /// ends of its programs, as the system then keeps none. No shell interprets the arguments.
    virtual std::optional<int> RunProgram(const std::filesystem::path& program,
                                          const std::vector<std::u16string>& arguments,
                                          std::chrono::milliseconds timeLimit = Forever);

    /// Opens a file in the user's program for its type, and doesn't wait for that to end. When there is no such
    /// program, `onFailure` is called on another thread.
    virtual void OpenFile(
        const std::filesystem::path& file, std::function<void()> onFailure = [] {});
};

HostSystem& GetHostSystem();

/// Lets tests replace the system. The new one must outlive everything that uses it. Null restores the real one.
void SetHostSystem(HostSystem* system);
