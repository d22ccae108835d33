/*
 * Replaces the host system for a test. Construction puts the object in force, and code that asks
 * for folders, a version, programs or files then reaches it. It answers from fields that the test
 * sets and records what was asked in lists that the test reads.
 */
#pragma once

#include "platform/system/HostSystem.h"
#include "tests/platform/TemporaryFolder.h"

#include <functional>

/// A machine of the test's own, in force while it exists: its folders are temporary, and it runs no programs.
class FakeHostSystem : public HostSystem
{
public:
    struct ProgramRun
    {
        std::filesystem::path program;
        std::vector<std::u16string> arguments;
    };

    FakeHostSystem() { SetHostSystem(this); }
    // This sets null and not the former system, so two of these objects must not overlap.
    ~FakeHostSystem() override { SetHostSystem(nullptr); }

    std::filesystem::path GetFolder(KnownFolder folder) const override
    {
        switch (folder) {
        case KnownFolder::RoamingData:
            return root.Path() / "Roaming";
        case KnownFolder::LocalData:
            return root.Path() / "Local";
        case KnownFolder::CommonData:
            return root.Path() / "Common";
        case KnownFolder::Documents:
            return root.Path() / "Documents";
        }
        // Reached only by a value outside the cases above; the path is empty then.
        return {};
    }

    SystemVersion GetVersion() const override { return version; }

    std::optional<int> RunProgram(const std::filesystem::path& program, const std::vector<std::u16string>& arguments,
                                  std::chrono::milliseconds) override
    {
        // The run is recorded first, so the callback gets the stored entry. Without a callback the
        // exit code is 0.
        programRuns.push_back({program, arguments});
        return onRunProgram ? onRunProgram(programRuns.back()) : 0;
    }

    void OpenFile(const std::filesystem::path& file, std::function<void()> onFailure) override
    {
        openedFiles.push_back(file);
        // The failure is reported before this call returns, and the file is recorded either way.
        if (!canOpenFiles)
            onFailure();
    }

    TemporaryFolder root;
    SystemVersion version;
    std::vector<ProgramRun> programRuns;
    std::vector<std::filesystem::path> openedFiles;
    bool canOpenFiles = true;
    /// Does what the program would do, and answers its exit code.
    std::function<std::optional<int>(const ProgramRun&)> onRunProgram;
};
