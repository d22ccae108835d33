/*
 * Checks that a proxy lets go of its sink at the right moment when an abort is still running
 * inside it. In the first test a second thread is held in OnAbort by two events, and
 * ReleaseEventSink has to outwait it. In the second the release comes from within OnAbort itself,
 * where waiting would never end.
 */
#include "framework/hart/CommunicationEventsProxy.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "tests/support/ServingThread.h"

#include <functional>
#include <gtest/gtest.h>

using namespace std::chrono_literals;
using Threading::CEvent;

namespace {

struct Sink : ICommunicationEventSink
{
    std::function<void()> onAbort;

    void OnAbort(const Text&) noexcept override { onAbort(); }
    void OnConnectResponse(const Text&, const Text&, const Text&) noexcept override {}
    void OnDisconnectResponse(const Text&, const Text&) noexcept override {}
    void OnTransactionResponse(const Text&, const Text&) noexcept override {}
};

} // namespace

TEST(CommunicationEventsProxyThreadTests, LetsGoOfItsSinkWhenNobodyIsInItAnyMore)
{
    const Threading::ApartmentScope joined;
    CEvent isInSink(CEvent::Mode::ManualReset);
    CEvent mayLeave(CEvent::Mode::ManualReset);
    bool hasLeft = false;
    auto sink = std::make_unique<Sink>();
    sink->onAbort = [&] {
        isInSink.Set();
        WaitForHandlePumping(mayLeave);
        hasLeft = true;
    };
    const auto events = MakeCom<CCommunicationEventsProxy>();
    events->SetEventSink(sink.get());

    std::jthread channel([&] { events->OnAbort(u""); });
    WaitForHandlePumping(isInSink);
    std::jthread later([&] {
        std::this_thread::sleep_for(5ms); // The release has most probably begun by then.
        mayLeave.Set();
    });
    // Has to block until OnAbort has left: the sink is destroyed two lines on, and hasLeft is a
    // plain bool that is read without a lock.
    events->ReleaseEventSink();
    EXPECT_TRUE(hasLeft);
    sink = nullptr;
    EXPECT_EQ(events->OnAbort(u""), S_OK);
    channel.join();
    later.join();
}

TEST(CommunicationEventsProxyThreadTests, CanBeReleasedWithinACallOfItsOwn)
{
    const Threading::ApartmentScope joined;
    ServingThread other;
    Sink sink;
    const auto events = MakeCom<CCommunicationEventsProxy>();
    sink.onAbort = [&] {
        events->ReleaseEventSink();
        // OnAbort is still running and waits for this thread, so the second release must not wait
        // for OnAbort.
        other.Run([&] { events->ReleaseEventSink(); });
    };
    events->SetEventSink(&sink);
    EXPECT_EQ(events->OnAbort(u""), S_OK);
}
