#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/XMLLoader.h"

#include <atomic>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

TEST(XMLLoaderThreads, ChecksDocumentsWhileSchemasAreAdded)
{
    constexpr int schemaCount = 20;
    const auto folder = std::filesystem::path(testing::TempDir()) / "XMLLoaderThreads";
    std::filesystem::create_directories(folder);
    for (int i = 0; i < schemaCount; ++i)
        std::ofstream(folder / (std::to_string(i) + ".xml"))
            << "<Schema><ElementType name='a' model='closed'/></Schema>";

    CXMLLoaderImpl loader;
    std::atomic<bool> isLoaded = false;
    const auto check = [&] {
        for (bool isLastRound = false; !isLastRound;) {
            isLastRound = isLoaded;
            EXPECT_TRUE(loader.IsValid(u"good", u"<a xmlns='x-schema:7.xml'/>", Validation::On));
            const bool isRefused = !loader.IsValid(u"bad", u"<a xmlns='x-schema:7.xml' b='1'/>", Validation::On);
            EXPECT_TRUE(isRefused || !isLastRound);
        }
    };
    std::thread first(check);
    std::thread second(check);
    for (int i = 0; i < schemaCount; ++i)
        EXPECT_TRUE(loader.AddSchemas(folder.u16string(), {Format(u"%d.xml", i)}));
    isLoaded = true;
    first.join();
    second.join();
    std::filesystem::remove_all(folder);
}
