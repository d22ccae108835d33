#include "platform/system/HostSystem.h"
#include "platform/text/Utf8.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/RefuseSystemCall.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

/// Changes an environment variable for a test.
class EnvironmentVariable
{
public:
    EnvironmentVariable(const char* name, const std::string& value) : m_name(name)
    {
        if (const char* old = std::getenv(name))
            m_old = old;
        setenv(name, value.c_str(), 1);
    }
    ~EnvironmentVariable() { m_old ? setenv(m_name, m_old->c_str(), 1) : unsetenv(m_name); }

private:
    const char* m_name;
    std::optional<std::string> m_old;
};

TEST(HostSystemTests, KnowsTheFoldersOfTheDesktop)
{
    const TemporaryFolder home;
    const EnvironmentVariable variables[] = {
        {"HOME", home.Path()},
        {"XDG_CONFIG_HOME", home.Path() / "settings"},
        {"XDG_CACHE_HOME", "not/absolute"},
        {"XDG_DATA_HOME", ""},
    };
    HostSystem system;

    EXPECT_EQ(home.Path() / "settings", system.GetFolder(KnownFolder::RoamingData));
    EXPECT_EQ(home.Path() / ".cache", system.GetFolder(KnownFolder::LocalData));
    EXPECT_EQ(home.Path() / ".local/share", system.GetFolder(KnownFolder::CommonData));
    EXPECT_EQ(home.Path() / "Documents", system.GetFolder(KnownFolder::Documents));

    home.Write("settings/user-dirs.dirs", "# folders\nXDG_DOCUMENTS_DIR=\"$HOME/Dokumente\"\n");
    EXPECT_EQ(home.Path() / "Dokumente", system.GetFolder(KnownFolder::Documents));
}

TEST(HostSystemTests, RunsProgramsWithoutAShell)
{
    const TemporaryFolder folder;
    const std::u16string file = folder / u"a \"b\" $(exit 7); µ";
    HostSystem system;

    EXPECT_EQ(0, system.RunProgram("touch", {file}));
    EXPECT_TRUE(std::filesystem::exists(ToUtf8(file)));
    EXPECT_EQ(3, system.RunProgram("/bin/sh", {u"-c", u"exit 3"}));
    EXPECT_EQ(128 + 15, system.RunProgram("/bin/sh", {u"-c", u"kill $$"}));
    EXPECT_EQ(3, system.RunProgram("/bin/sh", {u"-c", u"exit 3"}, std::chrono::minutes(1)));
    EXPECT_EQ(128 + 9, system.RunProgram("sleep", {u"1000"}, std::chrono::milliseconds(10)));
    EXPECT_EQ(std::nullopt, system.RunProgram(folder.Path() / "missing", {}));
}

/// A program inherits this setting from the one that starts it. The system then keeps no exit codes.
TEST(HostSystemTests, RunsProgramsWhenTheHostIgnoresTheirEnd)
{
    const auto usual = std::signal(SIGCHLD, SIG_IGN);
    EXPECT_EQ(0, HostSystem().RunProgram("true", {}));
    EXPECT_EQ(128 + 9, HostSystem().RunProgram("sleep", {u"1000"}, std::chrono::milliseconds(10)));
    std::signal(SIGCHLD, usual);
}

/// Old systems and some sandboxes know no `pidfd_open`.
TEST(HostSystemDeathTests, EndsLateProgramsInASandbox)
{
    const auto run = [](const char* program, const std::vector<std::u16string>& arguments) {
        RefuseSystemCall(SYS_pidfd_open);
        alarm(5);
        std::_Exit(HostSystem().RunProgram(program, arguments, std::chrono::seconds(1)).value());
    };
    EXPECT_EXIT(run("/bin/sh", {u"-c", u"exit 3"}), testing::ExitedWithCode(3), "");
    EXPECT_EXIT(run("sleep", {u"7"}), testing::ExitedWithCode(128 + 9), "");
}

} // namespace
