/*
 * Lets two threads validate documents while the main thread adds schemas to the same loader one by
 * one, so that lookups and additions overlap.
 */
#include "platform/text/Format.h"
#include "runtime/XMLLoader.h"
#include "tests/platform/TemporaryFolder.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

TEST(XMLLoaderThreadTests, ChecksDocumentsWhileSchemasAreAdded)
{
    constexpr int schemaCount = 20;
    const TemporaryFolder folder;
    for (int i = 0; i < schemaCount; ++i)
        folder.Write(std::to_string(i) + ".xml", "<Schema><ElementType name='a' model='closed'/></Schema>");

    CXMLLoaderImpl loader;
    std::atomic<bool> isLoaded = false;
    const auto check = [&] {
        for (bool isLastRound = false; !isLastRound;) {
            // Read before the checks, not after. A round that starts with the flag set must refuse
            // the bad document, since schema 7 is in place by then; in earlier rounds either
            // answer is right.
            isLastRound = isLoaded;
            EXPECT_TRUE(loader.IsValid(u"good", u"<a xmlns='x-schema:7.xml'/>", Validation::On));
            const bool isRefused = !loader.IsValid(u"bad", u"<a xmlns='x-schema:7.xml' b='1'/>", Validation::On);
            EXPECT_TRUE(isRefused || !isLastRound);
        }
    };
    std::jthread first(check);
    std::jthread second(check);
    for (int i = 0; i < schemaCount; ++i)
        EXPECT_TRUE(loader.AddSchemas(PathText(folder.Path()), {Format(u"%d.xml", i)}));
    isLoaded = true;
    first.join();
    second.join();
}
