#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"
#include "platform/threads/Mutex.h"
#include "platform/threads/ThreadInfo.h"
#include "platform/threads/Wait.h"
#include "tests/support/ManualClock.h"
#include "tests/support/ServingThread.h"

#include <gmock/gmock.h>
#include <thread>

using namespace std::chrono_literals;
using namespace testing;
using Threading::Apartment;
using Threading::ApartmentScope;
using Threading::CEvent;
using Threading::CMutex;
using Threading::ThreadInfo;

namespace {

TEST(WaitThreadTests, TheFirstSignalledObjectInTheListWins)
{
    CEvent first(CEvent::Mode::AutoReset);
    CEvent second(CEvent::Mode::AutoReset, true);
    CEvent third(CEvent::Mode::ManualReset, true);
    EXPECT_EQ(WaitWithMessagePump({&first, &second, &third}), 1u);
    EXPECT_EQ(WaitWithMessagePump({&first, &second, &third}), 2u);
    EXPECT_EQ(WaitWithMessagePump({&first, &second, &third}), 2u);
    third.Reset();
    EXPECT_EQ(WaitWithMessagePump({&first, &second, &third}, 0ms), std::nullopt);
}

TEST(WaitThreadTests, AWaitForAllTakesTheSignalsTogether)
{
    CEvent event(CEvent::Mode::AutoReset, true);
    CMutex mutex;
    CEvent last(CEvent::Mode::AutoReset);
    EXPECT_FALSE(WaitForAllPumping({&event, &mutex, &last}, 0ms));
    EXPECT_TRUE(WaitForHandlePumping(event, 0ms)) << "it was taken by a wait that failed";

    event.Set();
    const std::jthread other([&] {
        EXPECT_TRUE(mutex.Wait(0ms)) << "it was taken by a wait that failed";
        mutex.Release();
        last.Set();
    });
    EXPECT_TRUE(WaitForAllPumping({&last, &event, &mutex}));
    EXPECT_FALSE(WaitForHandlePumping(event, 0ms));
    EXPECT_FALSE(WaitForHandlePumping(last, 0ms));
}

TEST(WaitThreadTests, AnAutoResetEventReleasesOneWaiterForEachSignal)
{
    CEvent work(CEvent::Mode::AutoReset);
    CEvent done(CEvent::Mode::AutoReset);
    std::atomic<int> released = 0;
    std::vector<std::jthread> waiters;
    for (int i = 0; i < 4; ++i) {
        waiters.emplace_back([&] {
            WaitForHandlePumping(work);
            ++released;
            done.Set();
        });
    }
    for (int signals = 1; signals <= 4; ++signals) {
        work.Set();
        WaitForHandlePumping(done);
        EXPECT_EQ(released, signals);
    }
}

TEST(WaitThreadTests, ATimeLimitHoldsAlsoWhileCallsKeepComing)
{
    ManualClock clock;
    const ApartmentScope joined;
    const std::shared_ptr<Apartment> own = Apartment::Current();
    std::function<void()> postNext = [&] {
        clock.Advance(10ms);
        own->Post(postNext);
    };
    own->Post(postNext);

    CEvent never(CEvent::Mode::AutoReset);
    const auto start = clock.Now();
    EXPECT_FALSE(WaitForHandlePumping(never, 100ms));
    EXPECT_EQ(clock.Now() - start, 100ms);
}

TEST(WaitThreadTests, AMutexBelongsToItsThread)
{
    ServingThread other;
    CMutex mutex;
    const auto otherTakes = [&] {
        bool taken = false;
        other.Run([&] { taken = mutex.Wait(0ms); });
        return taken;
    };

    EXPECT_TRUE(mutex.Wait(0ms));
    EXPECT_TRUE(mutex.Wait(0ms));
    other.Run([&] { mutex.Release(); });
    mutex.Release();
    EXPECT_FALSE(otherTakes());
    mutex.Release();
    EXPECT_TRUE(otherTakes());

    EXPECT_FALSE(mutex.Wait(0ms));
    other.End();
    EXPECT_TRUE(mutex.Wait(0ms)) << "its owner has ended";
}

TEST(WaitThreadTests, AThreadCanBeWaitedForAndForgotten)
{
    EXPECT_FALSE(ThreadInfo().IsValid());

    CEvent mayEnd(CEvent::Mode::ManualReset);
    ThreadInfo thread = ThreadInfo::Start([&] { WaitForHandlePumping(mayEnd); });
    EXPECT_TRUE(thread.IsValid());
    EXPECT_FALSE(WaitForHandlePumping(thread.GetHandle(), 0ms));
    mayEnd.Set();
    EXPECT_TRUE(WaitForHandlePumping(thread.GetHandle()));
    thread.Close();
    EXPECT_FALSE(thread.IsValid());
}

/// Plays the loop of a UI toolkit: a wait runs it, and input counts only when it comes outside of `ProcessEvents`.
class FakeEventLoop : public Threading::IEventLoop
{
public:
    void Wake() override
    {
        m_isWoken = true;
        m_isWoken.notify_one();
    }
    void ProcessEvents(std::chrono::milliseconds longest) override
    {
        isDroppingInput = true;
        if (longest > 0ms)
            m_isWoken.wait(false);
        m_isWoken = false;
        isDroppingInput = false;
    }

    bool isDroppingInput = false;

private:
    std::atomic<bool> m_isWoken = false;
};

TEST(WaitThreadTests, AnEventLoopLivesOnWhileItsThreadWaits)
{
    const auto loop = std::make_shared<FakeEventLoop>();
    const ApartmentScope joined;
    const std::shared_ptr<Apartment> own = Apartment::Current();
    own->SetEventLoop(loop);

    CEvent done(CEvent::Mode::AutoReset);
    bool wasDroppingInput = true;
    std::jthread caller([&] {
        own->Call([&] { wasDroppingInput = loop->isDroppingInput; });
        done.Set();
    });
    EXPECT_TRUE(WaitForHandlePumping(done));
    EXPECT_FALSE(wasDroppingInput) << "a dialog that the call opens gets its input";
    own->SetEventLoop(nullptr);
}

} // namespace
