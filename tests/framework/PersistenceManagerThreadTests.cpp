/*
 * Lets two workers lock, change and publish one instance while the test's thread plays the frame
 * and saves in between. At the end the last image is loaded into a copy to see that no change was
 * lost.
 */
#include "framework/DataSetLock.h"
#include "framework/PersistenceManager.h"
#include "platform/com/Stream.h"
#include "platform/text/Format.h"
#include "platform/threads/Wait.h"
#include "tests/framework/TestInstance.h"

#include <gtest/gtest.h>
#include <thread>

/// Two workers change and publish. The frame saves on its own thread, at once or when it likes to.
TEST(PersistenceManagerThreadTests, StoresWhatWorkersChangeWhileTheFrameSaves)
{
    constexpr int rounds = 100;
    TestInstance instance;
    instance.InitNew();
    const auto save = [&] { instance.Persistence().Save(*CreateMemoryStream().Get(), true); };
    // Saves within every second request and leaves the others to the waiting loop below.
    instance.frame->reactions["SaveRequest"] = [&, requests = 0]() mutable {
        if (++requests % 2 == 0)
            save();
    };

    const auto change = [&](CStringObject& text, Threading::CEvent& hasEnded) {
        const Threading::ApartmentScope joined;
        for (int i = 1; i <= rounds; ++i) {
            // Is released at the end of each round, after Publish, so the last unlock sees what
            // has been published.
            const CDataSetLock lock(instance.Persistence());
            EXPECT_TRUE(lock);
            text.SetValue(Format(u"%d", i));
            instance.Persistence().Publish();
        }
        hasEnded.Set();
    };
    Threading::CEvent firstEnded(Threading::CEvent::Mode::ManualReset);
    Threading::CEvent secondEnded(Threading::CEvent::Mode::ManualReset);
    std::jthread first([&] { change(instance.tag, firstEnded); });
    std::jthread second([&] { change(instance.data, secondEnded); });
    for (auto* hasEnded : {&firstEnded, &secondEnded})
        while (!WaitForHandlePumping(*hasEnded, std::chrono::milliseconds(1)))
            save();
    first.join();
    second.join();

    const auto stream = CreateMemoryStream();
    instance.Persistence().Save(*stream.Get(), true);
    EXPECT_FALSE(instance.Persistence().IsDirty());
    stream->Seek(0, IStream::Origin::Start, nullptr);
    TestInstance copy;
    copy.Persistence().Load(*stream.Get());
    // Each worker writes its own text, so both end at 100 however the rounds mix.
    EXPECT_EQ(copy.tag.GetValue(), Format(u"%d", rounds));
    EXPECT_EQ(copy.data.GetValue(), Format(u"%d", rounds));

    // The frame's lock is given back as often as it was taken.
    const auto& calls = instance.frame->calls;
    EXPECT_EQ(std::ranges::count(calls, "LockDataSet(FV)"), std::ranges::count(calls, "UnlockDataSet(FV)"));
}
