#include "platform/com/ClassRegistry.h"
#include "runtime/FileVersionReader.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

TEST(FileVersionReaderTests, ReadsTheRecordBesideAFile)
{
    const TemporaryFolder folder;
    folder.Write("tool.version", "ProductName=Some Tool, big\nFileVersion=1, 2, 0, 5\n");
    folder.Write("other", "");
    CFileVersionReader reader;

    EXPECT_TRUE(reader.Open(folder.Path() / "tool"));
    EXPECT_EQ(u"Some Tool, big", reader.GetProductName());
    EXPECT_EQ(u"1. 2. 0. 5", reader.GetFileVersion());
    EXPECT_EQ(u"", reader.GetProductVersion());

    EXPECT_FALSE(reader.Open(folder.Path() / "other"));
    EXPECT_EQ(u"", reader.GetProductName());
}

TEST(FileVersionReaderTests, FindsTheLibraryOfAClass)
{
    const TemporaryFolder folder;
    folder.Write("library.so.version", "ProductVersion=3\n");
    ClassRegistry& registry = ClassRegistry::Instance();
    registry.SetFile(folder.Path() / "classes");
    RegisteredClass entry;
    entry.classId = Guid::Create();
    entry.library = folder.Path() / "library.so";
    registry.Register(entry);

    CFileVersionReader reader;
    EXPECT_TRUE(reader.OpenByCLSID(entry.classId));
    EXPECT_EQ(u"3", reader.GetProductVersion());
    EXPECT_FALSE(reader.OpenByCLSID(Guid::Create()));
}

} // namespace
