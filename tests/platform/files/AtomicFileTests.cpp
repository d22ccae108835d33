#include "platform/files/AtomicFile.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/RefuseSystemCall.h"

#include <gmock/gmock.h>
#include <sys/syscall.h>
#include <thread>

namespace {

std::ptrdiff_t CountEntries(const std::filesystem::path& folder)
{
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

TEST(AtomicFileTests, ReplacesTheContentAsAWhole)
{
    const TemporaryFolder folder;
    WriteFileAtomically(folder.Path() / "file", "old and long");
    std::filesystem::permissions(folder.Path() / "file", std::filesystem::perms::owner_read);
    std::filesystem::create_symlink("file", folder.Path() / "link");

    WriteFileAtomically(folder.Path() / "link", "new");

    EXPECT_EQ("new", folder.Read("file"));
    EXPECT_TRUE(std::filesystem::is_symlink(folder.Path() / "link"));
    EXPECT_EQ(std::filesystem::perms::owner_read, std::filesystem::status(folder.Path() / "file").permissions());
    EXPECT_EQ(2, CountEntries(folder.Path()));
}

TEST(AtomicFileDeathTests, ReplacesFilesWherePermissionsCantBeChanged)
{
    const TemporaryFolder folder;
    const auto write = [&] {
        RefuseSystemCall(SYS_fchmodat);
        WriteFileAtomically(WriteNewFile(folder.Path() / "file", "old"), "new");
        std::_Exit(0);
    };
    EXPECT_EXIT(write(), testing::ExitedWithCode(0), "");
    EXPECT_EQ("new", folder.Read("file"));
}

TEST(AtomicFileTests, NewFilesTakeNoNameFromOthers)
{
    const TemporaryFolder folder;
    std::vector<std::filesystem::path> files(4);
    {
        std::vector<std::jthread> writers;
        for (auto& file : files)
            writers.emplace_back([&] { file = WriteNewFile(folder.Path() / "a.b.pdf", "text"); });
    }
    std::ranges::sort(files);
    EXPECT_THAT(files, testing::ElementsAre(folder.Path() / "a.b (2).pdf", folder.Path() / "a.b (3).pdf",
                                            folder.Path() / "a.b (4).pdf", folder.Path() / "a.b.pdf"));
    EXPECT_EQ(folder.Read("a.b (4).pdf"), "text");
}

TEST(AtomicFileTests, LeavesNothingBehindWhenItFails)
{
    const TemporaryFolder folder;
    folder.Write("folder/file", "");
    EXPECT_THROW(WriteFileAtomically(folder.Path() / "folder", "text"), std::filesystem::filesystem_error);
    EXPECT_THROW(WriteFileAtomically(folder.Path() / "missing/file", "text"), std::filesystem::filesystem_error);
    EXPECT_EQ(1, CountEntries(folder.Path()));
}

} // namespace
