/*
 * Runs CProgressTicker on a manual clock, so that no test waits for real time. Initialize hands
 * over the receiver of the reports, RunProgress starts a run by step or by duration, and Stop or
 * the end of the duration hides the progress again. Notification gathers the reports, which are
 * compared when the run is over.
 */
#include "runtime/ProgressTicker.h"
#include "tests/support/ErrorOf.h"
#include "tests/support/ManualClock.h"
#include "tests/support/MockDTMNotification.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using namespace testing;

namespace {

class Notification : public MockDTMNotification
{
public:
    void SignalProgress(const Text& title, std::int32_t percent, bool show) override
    {
        // Also proves that a refused run, which has another title, reports nothing.
        EXPECT_EQ(title, u"Busy");
        reports.push_back(show ? percent : -percent);
    }

    /// The percentages, negative where the progress was to be hidden.
    std::vector<std::int32_t> reports;
};

class ProgressTickerThreadTests : public Test
{
protected:
    ManualClock m_clock;
    Notification m_notification;
    CProgressTicker m_ticker;
};

TEST_F(ProgressTickerThreadTests, StepsUntilItIsStopped)
{
    m_ticker.Initialize(m_notification, nullptr, true);
    // Stopping is allowed when nothing runs.
    EXPECT_EQ(m_ticker.Stop(), CProgressTicker::State::Idle);

    // The second round shows that a stopped ticker can start again from 0.
    for (int run = 0; run < 2; ++run) {
        m_notification.reports.clear();
        EXPECT_TRUE(m_ticker.RunProgress(500ms, 30, u"Busy"));
        // While one run is on, either form of a further one is turned down with false, not with an
        // error.
        EXPECT_FALSE(m_ticker.RunProgress(1ms, 1, u"Other"));
        EXPECT_FALSE(m_ticker.RunProgress(1ms, 1ms, u"Other"));
        // The first report, 0, comes without waiting. Then steps of 30 follow; 120 is cut to 100,
        // and the next step begins again from 0 and gives 30.
        for (int interval = 0; interval < 6; ++interval)
            m_clock.AdvanceToNextDeadline();
        EXPECT_EQ(m_ticker.Stop(), CProgressTicker::State::Idle);
        // The last interval may have been cut short by the stop.
        EXPECT_THAT(m_notification.reports,
                    AnyOf(ElementsAre(0, 30, 60, 90, 100, 30, -100), ElementsAre(0, 30, 60, 90, 100, 30, 60, -100)));
    }
}

TEST_F(ProgressTickerThreadTests, FollowsAKnownDuration)
{
    int completions = 0;
    m_ticker.Initialize(
        m_notification, [&] { ++completions; }, true);
    EXPECT_FALSE(m_ticker.RunProgress(300ms, -1ms, u"Busy"));
    // 300 of 1000 ms make 30 percent, then 60 and 90. The fourth interval would reach 1200 ms, so
    // the run ends there and calls the completion once.
    EXPECT_TRUE(m_ticker.RunProgress(300ms, 1000ms, u"Busy"));
    for (int interval = 0; interval < 4; ++interval)
        m_clock.AdvanceToNextDeadline();
    // The run ends by itself, and its reports are complete only when it has left the running
    // state.
    while (m_ticker.GetState() == CProgressTicker::State::Running)
        std::this_thread::yield();
    EXPECT_THAT(m_notification.reports, ElementsAre(0, 30, 60, 90, -100));
    EXPECT_EQ(completions, 1);
}

TEST_F(ProgressTickerThreadTests, RefusesWhatCannotRun)
{
    const auto codeOf = [&](std::int16_t step) { return ErrorOf([&] { m_ticker.RunProgress(1ms, step, u"Busy"); }); };
    EXPECT_EQ(codeOf(1), ErrorCode::NotInitialized);
    m_ticker.Initialize(m_notification, nullptr, true);
    // A step above 100 percent is an error, unlike the negative duration, which just gives false.
    EXPECT_EQ(codeOf(101), ErrorCode::InvalidArgument);
    m_ticker.Terminate();
    EXPECT_EQ(codeOf(1), ErrorCode::NotInitialized);
}

} // namespace
