/*
 * Writes short entries to a ring of real files and reads back which file got what. Open picks the
 * file to start with, and WriteToFile moves on to the next once the current one is larger than the
 * limit.
 */
#include "runtime/LogFileRing.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(LogFileRingTests, PassesTheLimitByOneEntryAndThenTakesTheNextFile)
{
    const TemporaryFolder folder;
    folder.Write("dtm_1.log", "old");
    LogFileRing ring;
    ASSERT_TRUE(ring.Open(folder.Path() / "dtm.log", 3, 4, false));

    // The limit is 4. "aaaa" reaches it without passing it, so "b" still joins and makes 5. "c"
    // therefore goes to dtm_1.log, whose old content is dropped, and "ddddd" follows it. "eeeee"
    // takes dtm_2.log, and "f" empties dtm.log again.
    for (const char* entry : {"aaaa", "b", "c", "ddddd", "eeeee", "f"})
        EXPECT_TRUE(ring.WriteToFile(entry));

    EXPECT_EQ(folder.Read("dtm.log"), "f") << "the ring has come round";
    EXPECT_EQ(folder.Read("dtm_1.log"), "cddddd");
    EXPECT_EQ(folder.Read("dtm_2.log"), "eeeee");
}

TEST(LogFileRingTests, GoesOnWithTheFirstFileBelowTheLimit)
{
    struct Case
    {
        const char* files[2];
        bool truncate;
        std::uint32_t limit;
        const char* expected[2];
    };
    // A file of 5 bytes is not below the limit of 5 and is passed over when opening. If none is
    // below, the first is used, and it still takes an entry at exactly 5 bytes, but not at 6.
    // Limit 0 means no limit.
    const Case cases[] = {
        {{"12345", "123"}, false, 5, {"12345", "123x"}},
        {{"1234", "123"}, false, 5, {"1234x", "123"}},
        {{"12345", "12345"}, false, 5, {"12345x", "12345"}},
        {{"123456", "12345"}, false, 5, {"123456", "x"}}, // all are full: the first entry moves on
        {{"12345", "123"}, true, 5, {"x", "123"}},
        {{"12345", "123"}, true, 0, {"x", "123"}},
        {{"12345", "123"}, false, 0, {"12345x", "123"}},
    };
    for (const auto& [files, truncate, limit, expected] : cases) {
        SCOPED_TRACE(std::string(files[0]) + " " + files[1]);
        const TemporaryFolder folder;
        folder.Write("log", files[0]);
        folder.Write("log_1", files[1]);
        LogFileRing ring;
        ASSERT_TRUE(ring.Open(folder.Path() / "log", 2, limit, truncate));
        EXPECT_TRUE(ring.WriteToFile("x"));
        EXPECT_EQ(folder.Read("log"), expected[0]);
        EXPECT_EQ(folder.Read("log_1"), expected[1]);
    }
}

TEST(LogFileRingTests, TakesNothingMoreWithoutAFileToRotateTo)
{
    const TemporaryFolder folder;
    LogFileRing ring;
    ASSERT_TRUE(ring.Open(folder.Path() / "dtm.log", 0, 1, true));
    EXPECT_TRUE(ring.WriteToFile("ab"));
    // The 2 bytes are past the limit of 1 and there is no next file; the entry is refused rather
    // than the log emptied.
    EXPECT_FALSE(ring.WriteToFile("c"));
    EXPECT_EQ(folder.Read("dtm.log"), "ab");
}

TEST(LogFileRingTests, SaysWhenTheDiskIsFull)
{
    LogFileRing ring;
    // This Linux device can be opened, but each write to it fails for lack of space.
    ASSERT_TRUE(ring.Open("/dev/full", 1, 0, false));
    EXPECT_FALSE(ring.WriteToFile("lost"));
    EXPECT_FALSE(ring.WriteToFile("lost too"));
}
