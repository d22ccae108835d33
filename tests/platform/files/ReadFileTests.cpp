#include "platform/files/ReadFile.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(ReadFileTests, ReturnsNothingWhenReadingFails)
{
    const TemporaryFolder folder;
    folder.Write("empty", "");
    EXPECT_EQ(ReadFile(folder.Path() / "empty"), "");
    EXPECT_EQ(ReadFile(folder.Path() / "missing"), std::nullopt);
    // These can be opened, but not read.
    EXPECT_EQ(ReadFile(folder.Path()), std::nullopt);
    EXPECT_EQ(ReadFile("/proc/self/mem"), std::nullopt);
}
