/*
 * Checks how a DTM is released while its frame, its controls and other threads are still busy with
 * it. The fixture connects a TestDtm to a FrameHost that records calls; PrepareToRelease gives the
 * immediate answer, and the report that the release is complete arrives as a separate call to the
 * frame. The test's thread is the frame's, so it must pump messages wherever it waits for a report
 * or for another thread.
 */
#include "frame/FrameHost.h"
#include "frame/ServeUntil.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/ThreadInfo.h"
#include "platform/threads/Wait.h"
#include "tests/framework/FakeControl.h"
#include "tests/framework/TestDtm.h"

#include <algorithm>
#include <atomic>
#include <gmock/gmock.h>

namespace {

// SYSTEM is the tag that TestDtm::Configure hands over with the frame.
const std::string Released = "OnPreparedToRelease(SYSTEM)";

/// The test is the frame's thread.
class ReleaseThreadTests : public testing::Test
{
protected:
    // Is also called from within a test, to connect a second DTM to the same frame.
    void SetUp() override
    {
        ASSERT_TRUE(m_dtm->Initialize());
        ASSERT_TRUE(m_dtm->Configure(m_frame.Get()));
    }

    // Needs both S_OK and a true answer. True means that the release was granted, not that it has
    // been reported.
    bool PrepareToRelease()
    {
        VariantBool answer = VARIANT_FALSE;
        return m_dtm->PrepareToRelease(&answer) == S_OK && IsTrue(answer);
    }

    auto CountReleased() const { return std::ranges::count(m_frame->calls, Released); }

    bool WaitForRelease() { return !m_frame->WaitForCall(Released).empty(); }

    // Comes first so that it is destroyed last: the DTM and then the frame must be gone before the
    // thread leaves its apartment.
    const Threading::ApartmentScope m_apartment;
    ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    ComPtr<TestDtm> m_dtm = MakeCom<TestDtm>();
};

TEST_F(ReleaseThreadTests, IsReportedAfterTheCall)
{
    EXPECT_TRUE(PrepareToRelease());
    EXPECT_EQ(CountReleased(), 0);
    // Drops the test's own reference; the report has to come nevertheless.
    m_dtm = nullptr;
    EXPECT_TRUE(WaitForRelease());
}

TEST_F(ReleaseThreadTests, IsReportedAtOnceOrByAMessageWhenTheDtmChoosesSo)
{
    m_dtm->SetReleaseStrategy(ReleaseStrategy::ByMessage);
    m_dtm->CloseRequest(u"control");
    EXPECT_THAT(m_frame->calls, testing::Not(testing::Contains("CloseActiveXControlRequest(control)")));
    // ByMessage holds calls back until this thread handles its messages, so neither the close
    // request nor the report may show before pumping.
    PumpMessagesSkippingInput();
    EXPECT_THAT(m_frame->calls, testing::Contains("CloseActiveXControlRequest(control)"));
    EXPECT_TRUE(PrepareToRelease());
    EXPECT_EQ(CountReleased(), 0);
    PumpMessagesSkippingInput();
    EXPECT_EQ(CountReleased(), 1);

    m_dtm = MakeCom<TestDtm>();
    SetUp();
    m_dtm->SetReleaseStrategy(ReleaseStrategy::AtOnce);
    EXPECT_TRUE(PrepareToRelease());
    // The frame still has the report of the first DTM in its list, hence 2.
    EXPECT_EQ(CountReleased(), 2);
}

TEST_F(ReleaseThreadTests, LeavesNothingToStartAgain)
{
    ASSERT_TRUE(PrepareToRelease());
    EXPECT_TRUE(PrepareToRelease());
    EXPECT_EQ(m_dtm->GetStatus().GetState(), DtmState::Zombie);
    EXPECT_EQ(m_dtm->InitNew(), E_FAIL);
    EXPECT_EQ(m_dtm->Load(CreateMemoryStream().Get()), E_FAIL);

    ASSERT_TRUE(WaitForRelease());
    // Gives a second report the chance to arrive, so that the count proves there is none.
    PumpMessagesSkippingInput();
    EXPECT_EQ(CountReleased(), 1);
}

TEST_F(ReleaseThreadTests, MayBeAskedForWithinARelease)
{
    bool isNested = false;
    // The first call finds false and asks for the release again from inside; a call from that
    // inner request finds true and agrees, which ends the recursion.
    m_dtm->callbacks["PrepareToRelease"] = [&] { return std::exchange(isNested, true) || PrepareToRelease(); };
    EXPECT_TRUE(PrepareToRelease());
    ASSERT_TRUE(WaitForRelease());
    PumpMessagesSkippingInput();
    EXPECT_EQ(CountReleased(), 1);
}

TEST_F(ReleaseThreadTests, GoesOnWhileOtherThreadsUseTheInstance)
{
    std::atomic<bool> hasReleased = false;
    std::vector<Threading::ThreadInfo> threads;
    for (int i = 0; i < 3; ++i) {
        threads.push_back(Threading::ThreadInfo::Start([&] {
            const Threading::ApartmentScope apartment;
            // Adds 0 until the release and 1 from then on, so each thread makes three more rounds
            // on the released instance.
            for (int afterwards = 0; afterwards < 3; afterwards += hasReleased) {
                m_dtm->GetNotification().SignalError(u"error");
                m_dtm->GetContainerServices().LockDataSet();
                m_dtm->GetStatus().SetIsCommunicating(CommunicationActivity::Progress);
                m_dtm->GetStatus().SetStatusText(m_dtm->GetStatus().GetSystemTag());
                m_dtm->GetUIManager().CloseActiveXRequest(u"1");
            }
        }));
    }
    // Makes sure that the threads are in full use of the DTM before it is released.
    ASSERT_TRUE(ServeUntil([&] { return m_frame->calls.size() > 20; }));

    EXPECT_TRUE(PrepareToRelease());
    hasReleased = true;
    for (const auto& thread : threads)
        EXPECT_TRUE(WaitForHandlePumping(thread.GetHandle(), LongestWait));
    EXPECT_TRUE(WaitForRelease());
}

TEST_F(ReleaseThreadTests, MayComeWhileTheFrameAnswersAnotherThread)
{
    // Stays empty if the reaction is not reached, which the comparison with true below also counts
    // as a failure.
    std::optional<bool> isGranted;
    m_frame->reactions["SaveRequest"] = [&] {
        m_frame->reactions.clear();
        isGranted = PrepareToRelease();
    };
    const auto worker = Threading::ThreadInfo::Start([this] {
        const Threading::ApartmentScope apartment;
        // The worker is still inside this call when the release is granted on the frame's thread.
        // Its next signal comes too late for the DTM, but must return so that the thread can end.
        m_dtm->GetNotification().SignalSaveRequest();
        m_dtm->GetNotification().SignalError(u"late");
    });

    EXPECT_TRUE(WaitForHandlePumping(worker.GetHandle(), LongestWait));
    EXPECT_EQ(isGranted, true);
    EXPECT_TRUE(WaitForRelease());
}

TEST_F(ReleaseThreadTests, ClosesTheUserInterfacesFirst)
{
    const auto control = MakeCom<FakeControl>();
    VariantBool answer = VARIANT_FALSE;
    m_dtm->RegisterActiveXControl(u"A.Control", u"1", control.Get(), VARIANT_TRUE, &answer);
    ASSERT_TRUE(IsTrue(answer));
    // The control goes away just because the frame answers the request, so the release has to ask
    // for that before it returns.
    m_frame->reactions["CloseActiveXControlRequest"] = [&] {
        VariantBool done = VARIANT_FALSE;
        m_dtm->UnregisterActiveXControl(u"1", VARIANT_TRUE, &done);
    };

    EXPECT_TRUE(PrepareToRelease());
    EXPECT_FALSE(m_dtm->GetUIManager().HasOpenControls());
    EXPECT_TRUE(WaitForRelease());
}

TEST_F(ReleaseThreadTests, IsRefusedWithinANotification)
{
    const auto control = MakeCom<FakeControl>();
    VariantBool answer = VARIANT_FALSE;
    m_dtm->RegisterActiveXControl(u"A.Control", u"1", control.Get(), VARIANT_FALSE, &answer);
    std::optional<bool> isGranted;
    control->reaction = [&] { isGranted = PrepareToRelease(); };
    m_dtm->GetUIManager().NotifyAllControls(UpdateCode::StatusChanged, {});
    // The notification may reach the control later, so the thread serves calls until the reaction
    // has run.
    ASSERT_TRUE(ServeUntil([&] { return isGranted.has_value(); }));
    EXPECT_FALSE(*isGranted);
    // A refusal changes nothing, and the same DTM can be released once the notification is over.
    EXPECT_EQ(m_dtm->GetStatus().GetState(), DtmState::Configured);

    control->reaction = nullptr;
    EXPECT_TRUE(PrepareToRelease());
    EXPECT_TRUE(WaitForRelease());
}

TEST_F(ReleaseThreadTests, NeedsAFrameThatListens)
{
    // Without this interface the report has nowhere to go. The answer is false, yet the DTM ends
    // as a Zombie all the same.
    m_frame->missing = {IDtmEvents::Iid};
    EXPECT_FALSE(PrepareToRelease());
    EXPECT_EQ(m_dtm->GetStatus().GetState(), DtmState::Zombie);
}

} // namespace
