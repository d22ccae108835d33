/*
 * Runs the worker queue with a real worker thread and checks order, refusal, removal, pausing and
 * stopping. Each Item counts its own destruction, so m_ended tells whether every item was let go
 * exactly once. Many tests hold the worker on item 0: the handler sets m_isBusy and waits for
 * m_mayGoOn, and meanwhile the test can fill, search or pause the queue. The fixture's handler
 * fills m_served without a lock, so it is read only after Stop or after a pause that waited for
 * the worker.
 */
#include "runtime/WorkerQueue.h"
#include "tests/support/ManualClock.h"
#include "tests/support/ServingThread.h"

#include <gmock/gmock.h>

using namespace testing;
using Threading::Apartment;
using Threading::ApartmentScope;
using Threading::CEvent;

namespace {

/// Counts how often items end.
struct Item
{
    Item(int number, std::atomic<int>& ended) : value(number), m_ended(ended) {}
    ~Item() { ++m_ended; }

    const int value;

private:
    std::atomic<int>& m_ended;
};

using Queue = Threading::CWorkerQueue<Item>;

class WorkerQueueThreadTests : public Test
{
protected:
    bool Push(int number) { return m_queue.Push(std::make_unique<Item>(number, m_ended)); }
    bool PushFront(int number) { return m_queue.PushFront(std::make_unique<Item>(number, m_ended)); }

    /// Serves items, and holds each numbered 0 until `m_mayGoOn`.
    void Start()
    {
        m_queue.Start([this](Item& item) {
            if (item.value == 0) {
                m_isBusy.Set();
                WaitForHandlePumping(m_mayGoOn);
            }
            m_served.push_back(item.value);
        });
    }
    // Returns when the worker has taken item 0, so whatever is pushed next stays in the queue
    // until m_mayGoOn is set.
    void StartBusy()
    {
        Start();
        EXPECT_TRUE(Push(0));
        WaitForHandlePumping(m_isBusy);
    }

    const ApartmentScope m_joined;
    std::atomic<int> m_ended = 0;
    std::vector<int> m_served;
    CEvent m_isBusy{CEvent::Mode::AutoReset};
    CEvent m_mayGoOn{CEvent::Mode::ManualReset};
    // Declared last and so destroyed first: the handler and the items left in the queue still
    // refer to the members above.
    Queue m_queue;
};

TEST_F(WorkerQueueThreadTests, ServesInOrderAndStopsWhenAllIsServed)
{
    StartBusy();
    EXPECT_TRUE(Push(1));
    EXPECT_TRUE(Push(2));
    EXPECT_TRUE(PushFront(3));
    EXPECT_TRUE(PushFront(4));
    EXPECT_EQ(m_queue.GetCount(), 4u);
    m_mayGoOn.Set();
    m_queue.Stop();
    // 3 went ahead of 1 and 2, then 4 ahead of 3. Item 0 was already with the worker, which is why
    // the count above was 4 and not 5.
    EXPECT_THAT(m_served, ElementsAre(0, 4, 3, 1, 2));
    EXPECT_EQ(m_ended, 5);
    EXPECT_FALSE(m_queue.IsRunning());
}

TEST_F(WorkerQueueThreadTests, ARefusedItemStaysWithTheCaller)
{
    auto item = std::make_unique<Item>(1, m_ended);
    // The queue has not been started, so it refuses. The pointer stays filled because std::move
    // alone moves nothing; a Push that took its parameter by value would have emptied it.
    EXPECT_FALSE(m_queue.Push(std::move(item)));
    EXPECT_TRUE(item);
    Start();
    m_queue.Stop();
    EXPECT_FALSE(m_queue.Push(std::move(item)));
    EXPECT_TRUE(item);
    Start();
    EXPECT_TRUE(m_queue.Push(std::move(item)));
    m_queue.Stop();
    EXPECT_THAT(m_served, ElementsAre(1));
}

TEST_F(WorkerQueueThreadTests, RemovesWhatMatches)
{
    StartBusy();
    for (int number = 1; number <= 4; ++number)
        Push(number);
    EXPECT_EQ(m_queue.RemoveIf([](const Item& item) { return item.value % 2 == 0; }), 2u);
    EXPECT_EQ(m_ended, 2);
    // Matches everything still waiting, which is 1 and 3. Item 0 is out of reach with the worker
    // and ends later as the fifth.
    EXPECT_EQ(m_queue.RemoveIf([](const Item&) { return true; }), 2u);
    m_mayGoOn.Set();
    m_queue.Stop();
    EXPECT_THAT(m_served, ElementsAre(0));
    EXPECT_EQ(m_ended, 5);
}

TEST_F(WorkerQueueThreadTests, AFailingItemEndsAndTheNextFollows)
{
    int served = 0;
    m_queue.Start([&](Item& item) {
        if (item.value == 1)
            throw std::runtime_error("refused");
        ++served;
    });
    m_queue.Start([](Item&) { FAIL() << "the first handler stays"; });
    Push(1);
    Push(2);
    m_queue.Stop();
    // The exception from item 1 must not end the worker: 1 is destroyed uncounted and 2 is still
    // served.
    EXPECT_EQ(served, 1);
    EXPECT_EQ(m_ended, 2);
}

TEST_F(WorkerQueueThreadTests, APausedQueueWaitsUntilItIsResumedOrGetsItsFirstItem)
{
    ManualClock clock;
    StartBusy();
    Push(1);
    {
        // The worker is held on item 0, so this pause cannot succeed. The helper thread moves the
        // clock to its deadline, and the end of the block joins that thread.
        std::jthread time([&] { clock.AdvanceToNextDeadline(); });
        m_queue.Pause(Queue::PauseMode::WaitForWorker); // Gives up on the busy worker.
    }
    m_mayGoOn.Set();
    // Item 1 is still waiting only if the first call left the queue paused when it gave up;
    // otherwise the worker could take it before this second call.
    m_queue.Pause(Queue::PauseMode::WaitForWorker);
    EXPECT_THAT(m_served, ElementsAre(0));
    EXPECT_EQ(m_queue.GetCount(), 1u);

    m_queue.Resume();
    while (m_queue.GetCount() > 0)
        std::this_thread::yield();
    // The count drops when an item is taken, not when it is served, so this waits until the
    // handler is done with item 1.
    m_queue.Pause(Queue::PauseMode::WaitForWorker);
    // Pushing into the empty paused queue sets it going again; without that the loop below would
    // never end.
    Push(2);
    while (m_queue.GetCount() > 0)
        std::this_thread::yield();
    m_queue.Stop();
    EXPECT_THAT(m_served, ElementsAre(0, 1, 2));
}

TEST_F(WorkerQueueThreadTests, StopEndsWhateverHappensMeanwhile)
{
    // The delivery that runs calls into the thread that stops, and pauses the queue from there.
    const std::shared_ptr<Apartment> stopping = Apartment::Current();
    m_queue.Start([&](Item& item) {
        if (item.value == 0) {
            m_isBusy.Set();
            WaitForHandlePumping(m_mayGoOn);
        }
        // Runs on the thread that is inside Stop, so Stop has to serve calls while it waits or
        // both threads would block. The pause set here must not keep item 1 from being served
        // either.
        stopping->Call([&] {
            m_served.push_back(item.value);
            m_queue.Pause(Queue::PauseMode::AtOnce);
        });
    });
    Push(0);
    Push(1);
    WaitForHandlePumping(m_isBusy);

    std::jthread secondStop([&] {
        m_mayGoOn.Set();
        m_queue.Stop();
        EXPECT_FALSE(m_queue.IsRunning());
    });
    m_queue.Stop();
    EXPECT_FALSE(m_queue.IsRunning());
    EXPECT_THAT(m_served, ElementsAre(0, 1));
    EXPECT_EQ(m_ended, 2);
}

TEST_F(WorkerQueueThreadTests, ADeliveryCannotStopItsOwnQueue)
{
    ServingThread frame;
    std::atomic<int> refusals = 0;
    const auto stop = [&] {
        try {
            m_queue.Stop();
        } catch (const CBaseException& error) {
            refusals += error.GetCode() == ErrorCode::DtmIsBusy;
        }
    };
    // Each delivery tries to stop the queue twice, once directly and once through the other
    // thread. Either attempt would wait for the very delivery it is part of, so both are refused.
    m_queue.Start([&](Item&) {
        stop();
        frame.Run(stop);
    });
    Push(1);
    m_queue.Stop();
    EXPECT_EQ(refusals, 2);
}

TEST_F(WorkerQueueThreadTests, EveryAcceptedItemEndsOnceWithManyAtWork)
{
    std::atomic<int> accepted = 0;
    std::atomic<int> served = 0;
    std::atomic<int> removed = 0;
    std::atomic<int> refused = 0;
    m_queue.Start([&](Item&) { ++served; });
    {
        // Lives inside the block so that the producers are joined before the totals are compared.
        // They may still be pushing when Stop is called, and those items are refused.
        std::vector<std::jthread> producers;
        for (int i = 0; i < 3; ++i) {
            producers.emplace_back([&] {
                for (int number = 0; number < 500; ++number)
                    ++(Push(number) ? accepted : refused);
            });
        }
        for (int i = 0; i < 20; ++i) {
            m_queue.Pause(Queue::PauseMode::AtOnce);
            removed += static_cast<int>(m_queue.RemoveIf([](const Item& item) { return item.value % 3 == 0; }));
            m_queue.Resume();
        }
        m_queue.Stop();
    }
    EXPECT_EQ(served + removed, accepted);
    // 3 producers times 500 items. The refused ones count too, since they end with the temporary
    // pointer in the fixture's Push.
    EXPECT_EQ(m_ended, 1500);
}

} // namespace
