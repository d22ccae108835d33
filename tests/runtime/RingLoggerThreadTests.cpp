/*
 * Lets four threads configure one logger and write to it at once, while small files make it change
 * files again and again. Afterwards all files are joined and each entry is looked up. The test
 * shows that none was refused, lost, torn or doubled.
 */
#include "platform/text/Format.h"
#include "runtime/RingLogger.h"
#include "tests/platform/TemporaryFolder.h"

#include <atomic>
#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <vector>

TEST(RingLoggerThreadTests, EveryEntryIsWrittenOnceAndWhole)
{
    constexpr int threadCount = 4;
    constexpr int entryCount = 200;
    const TemporaryFolder folder;
    std::string diagnostics;
    CRingLogger logger([&](std::string_view entry) { diagnostics += entry; });

    std::atomic<int> refused = 0;
    {
        // The block ends by joining the threads, so the counter and the files are read when nobody
        // writes any more.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < threadCount; ++thread) {
            threads.emplace_back([&, thread] {
                // Whoever comes first configures the log, while the others write to it already.
                logger.Configure(
                    Format(u"<Configuration outFile='%s' maxSizeInBytes='1000' numberOfMaxLogFiles='100'/>",
                           folder / u"dtm.log"));
                for (int entry = 0; entry < entryCount; ++entry) {
                    if (!logger.Log(LogLevel::Error, u"", u"", Format(u"<%d.%d>", thread, entry)))
                        ++refused;
                }
            });
        }
    }
    EXPECT_EQ(refused, 0);
    EXPECT_EQ(diagnostics, "");

    std::string log;
    // The ring may not come round, as that would drop entries. Its 100 files take more than
    // 100,000 bytes first, which leaves 125 for each of the 800 short entries.
    for (int file = 0; file < 100; ++file)
        log += folder.Read(file == 0 ? "dtm.log" : "dtm_" + std::to_string(file) + ".log");
    for (int thread = 0; thread < threadCount; ++thread) {
        for (int entry = 0; entry < entryCount; ++entry) {
            // Starts behind the time and the thread, which vary, and runs to the line end, so a
            // torn entry isn't found.
            const std::string text =
                "\"Default\";\"\";\"<" + std::to_string(thread) + "." + std::to_string(entry) + ">\";\"\";\r\n";
            const auto place = log.find(text);
            ASSERT_NE(place, std::string::npos) << text;
            ASSERT_EQ(log.find(text, place + 1), std::string::npos) << text;
        }
    }
}
