/*
 * Checks a lock that belongs to a chain of calls rather than to one thread. The test's own thread
 * and m_frame call into each other through their apartments, and a call made on behalf of the
 * owner may take the lock again on another thread. A thread that waits for the lock goes on
 * serving calls, since the owner may need it.
 */
#include "runtime/LogicalThreadLock.h"
#include "tests/support/ServingThread.h"

#include <gmock/gmock.h>

using namespace testing;
using Threading::Apartment;
using Threading::ApartmentScope;
using Threading::CLogicalThreadLock;
using Threading::CScopedLock;

namespace {

class LogicalThreadLockThreadTests : public Test
{
protected:
    // Must stay in front of m_own: members are built in this order, and the current apartment is
    // asked for within the scope.
    const ApartmentScope m_joined;
    const std::shared_ptr<Apartment> m_own = Apartment::Current();
    ServingThread m_frame;
    CLogicalThreadLock m_lock;
};

TEST_F(LogicalThreadLockThreadTests, ACallThatComesBackPasses)
{
    int reached = 0;
    const CScopedLock lock(&m_lock);
    m_frame.Run([&] {
        const CScopedLock onFrame(&m_lock);
        m_own->Call([&] {
            // Its chain began on this thread, which holds the lock and waits for the frame; an
            // ordinary lock would block here for good.
            const CScopedLock comeBack(&m_lock);
            ++reached;
        });
    });
    EXPECT_EQ(reached, 1);
    // A null lock is allowed and locks nothing.
    const CScopedLock nothing(nullptr);
}

TEST_F(LogicalThreadLockThreadTests, OthersWaitForTheLastUnlock)
{
    int value = 0; // The lock alone guards it.
    std::vector<std::jthread> threads;
    m_lock.Lock();
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            for (int round = 0; round < 200; ++round) {
                const CScopedLock outer(&m_lock);
                const CScopedLock inner(&m_lock);
                ++value;
            }
        });
    }
    {
        const CScopedLock again(&m_lock);
        ++value;
    }
    // The inner lock is gone but the first is not, so no other thread can have counted yet.
    EXPECT_EQ(value, 1);
    m_lock.Unlock();
    // Destroying the threads joins them; then the sum is 1 + 4 * 200 = 801.
    threads.clear();
    EXPECT_EQ(value, 801);
}

TEST_F(LogicalThreadLockThreadTests, WhoeverWaitsServesCallsOfTheOwner)
{
    bool served = false;
    Threading::CEvent isLocked(Threading::CEvent::Mode::ManualReset);
    std::jthread owner([&] {
        const CScopedLock lock(&m_lock);
        isLocked.Set();
        m_own->Call([&] {
            const CScopedLock comeBack(&m_lock);
            served = true;
        });
    });
    WaitForHandlePumping(isLocked);
    // Passes only after the owner has let go, which is after its call to this thread has returned.
    // The call must thus be served while this thread waits.
    const CScopedLock lock(&m_lock);
    EXPECT_TRUE(served);
}

TEST_F(LogicalThreadLockThreadTests, AWaitThatCouldNeverEndFails)
{
    // While the owner of the lock waits for the frame, a stranger calls in on its thread and wants the lock.
    bool failed = false;
    const CScopedLock lock(&m_lock);
    m_frame.Run([&] {
        // The destructor joins the stranger, so the frame's call can't return before the
        // stranger's has.
        std::jthread stranger([&] {
            m_own->Call([&] {
                // The owner's calls lie further down this very stack and can't go on until this
                // one returns, so the lock has to throw instead of waiting.
                EXPECT_THROW(m_lock.Lock(), std::runtime_error);
                failed = true;
            });
        });
    });
    EXPECT_TRUE(failed);
}

} // namespace
