#include "platform/system/HostSystem.h"

#include "platform/files/Paths.h"
#include "platform/text/Utf8.h"
#include "platform/threads/ThreadInfo.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <pwd.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

std::atomic<HostSystem*> testSystem = nullptr;

std::filesystem::path HomeFolder()
{
    if (const char* home = std::getenv("HOME"); home && *home)
        return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/";
}

/// Returns a folder that the user's desktop may have moved. Ignores relative paths, as the desktop's rules demand.
std::filesystem::path DesktopFolder(const char* variable, const char* usualPlace)
{
    const char* folder = std::getenv(variable);
    return folder && *folder == '/' ? std::filesystem::path(folder) : HomeFolder() / usualPlace;
}

/// Returns the value of a line like `NAME="value"` in a settings file of the system.
std::string ReadSetting(const std::filesystem::path& path, const std::string& name)
{
    const std::string start = name + "=\"";
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (line.starts_with(start))
            return line.substr(start.size(), line.find('"', start.size()) - start.size());
    }
    return {};
}

/// Desktops name this folder in the user's language.
std::filesystem::path DocumentsFolder()
{
    constexpr std::string_view home = "$HOME/";
    const std::filesystem::path settings = DesktopFolder("XDG_CONFIG_HOME", ".config") / "user-dirs.dirs";
    const std::string folder = ReadSetting(settings, "XDG_DOCUMENTS_DIR");
    if (folder.starts_with('/'))
        return folder;
    return HomeFolder() / (folder.starts_with(home) ? folder.substr(home.size()) : "Documents");
}

ProcessorArchitecture ArchitectureOf(std::string_view machine)
{
    if (machine == "x86_64")
        return ProcessorArchitecture::X64;
    return machine.ends_with("86") ? ProcessorArchitecture::X86 : ProcessorArchitecture::Other;
}

/// Waits for the end of the process. This uses the system's time, as other programs don't follow our clock.
bool HasEnded(pid_t process, std::chrono::milliseconds timeLimit)
{
    const auto end = std::chrono::steady_clock::now() + timeLimit;
    for (;;) {
        // This leaves the exit code where it is. It fails when the host has taken it already.
        siginfo_t info{};
        if (waitid(P_PID, process, &info, WEXITED | WNOHANG | WNOWAIT) != 0 || info.si_pid != 0)
            return true;
        if (std::chrono::steady_clock::now() >= end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

} // namespace

std::filesystem::path HostSystem::GetFolder(KnownFolder folder) const
{
    switch (folder) {
    case KnownFolder::RoamingData:
        return DesktopFolder("XDG_CONFIG_HOME", ".config");
    case KnownFolder::LocalData:
        return DesktopFolder("XDG_CACHE_HOME", ".cache");
    case KnownFolder::CommonData:
        // Only the administrator may write to a folder that all users share.
        return DesktopFolder("XDG_DATA_HOME", ".local/share");
    case KnownFolder::Documents:
        return DocumentsFolder();
    }
    return {};
}

SystemVersion HostSystem::GetVersion() const
{
    utsname system{};
    uname(&system);

    SystemVersion version;
    version.name = FromUtf8(ReadSetting("/etc/os-release", "PRETTY_NAME"));
    if (version.name.empty())
        version.name = FromUtf8(system.sysname);
    std::sscanf(system.release, "%d.%d.%d", &version.major, &version.minor, &version.build);
    version.architecture = ArchitectureOf(system.machine);
    return version;
}

std::optional<int> HostSystem::RunProgram(const std::filesystem::path& program,
                                          const std::vector<std::u16string>& arguments,
                                          std::chrono::milliseconds timeLimit)
{
    std::vector<std::string> texts = {program};
    std::ranges::transform(arguments, std::back_inserter(texts), ToUtf8);
    std::vector<char*> pointers;
    std::ranges::transform(texts, std::back_inserter(pointers), [](std::string& text) { return text.data(); });
    pointers.push_back(nullptr);

    // The program must not inherit the files that this process has open.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t process = 0;
    const int error = posix_spawnp(&process, program.c_str(), &actions, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0)
        return std::nullopt;

    const bool isLate = timeLimit != Forever && !HasEnded(process, timeLimit);
    if (isLate)
        kill(process, SIGKILL);
    int status = 0;
    // If the host ignores the ends of programs, or takes them itself, nobody knows the exit code.
    if (TEMP_FAILURE_RETRY(waitpid(process, &status, 0)) < 0)
        return isLate ? 128 + SIGKILL : 0;
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}

void HostSystem::OpenFile(const std::filesystem::path& file, std::function<void()> onFailure)
{
    Threading::ThreadInfo::Start([file, onFailure = std::move(onFailure)] {
        if (HostSystem().RunProgram("xdg-open", {PathText(file)}) != 0)
            onFailure();
    });
}

HostSystem& GetHostSystem()
{
    static HostSystem hostSystem;
    HostSystem* const system = testSystem.load();
    return system ? *system : hostSystem;
}

void SetHostSystem(HostSystem* system)
{
    testSystem = system;
}
