/*
 * Releases an instance at awkward moments while it works on an upload or a report, and checks that
 * its worker threads come to an end. The constructor takes the instance through its start by
 * direct interface calls up to the connection, Start begins the work, and a test drops m_dtm at
 * its chosen moment. ExpectEnd then waits until no device worker exists. The last test keeps the
 * instance and changes its communication repeatedly.
 */
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "interfaces/ui/UserInterfaces.h"
#include "tests/core/PositionerInstance.h"

#include <gmock/gmock.h>

using namespace testing;

namespace {

/// Frames that don't wait until an instance says that it is ready. It is reading the device for the stored parameters,
/// or for a report.
class ReleaseThreadTests : public TestWithParam<const char*>
{
protected:
    ReleaseThreadTests()
    {
        // The device type comes from a second instance, which is gone when the lambda returns,
        // before the start of the one under test.
        const Text deviceType = [this] {
            Instance other(m_frame, PositionerInstance::Create(), u"OTHER");
            return other.StartNew() ? other.GetDeviceTypes().at(0) : Text();
        }();
        m_dtm.Query<IPersistStreamInit>()->InitNew();
        m_dtm->Environment(u"DEVICE", m_frame.Get(), &m_answer);
        m_dtm->InitNew(deviceType, &m_answer);
        m_dtm->Config(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml'>"
                      u"<FDTUserInformation userLevel='maintenance'/></FDT>",
                      &m_answer);
        Connect();
    }

    void Connect()
    {
        m_dtm->SetCommunication(m_channel.Get(), &m_answer);
        EXPECT_TRUE(IsTrue(m_answer));
    }
    /// No thread of the instance is left.
    static void ExpectEnd()
    {
        EXPECT_TRUE(ServeUntil([] { return !CDeviceWorker::Exist(); }));
    }
    // Both kinds of work are only begun here. The answer says that the request was accepted, and
    // the work goes on after the return.
    void Start()
    {
        if (GetParam() == std::string_view("upload")) {
            m_dtm.Query<IDtmOnlineParameter>()->UploadRequest(u"upload", {}, &m_answer);
        } else {
            Text functions;
            m_dtm->GetFunctions(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &functions);
            m_dtm->InvokeFunctionRequest(u"report", CFunctionManager::BuildFunctionCall(ParametersReportFunction),
                                         &m_answer);
        }
        EXPECT_TRUE(IsTrue(m_answer));
    }

private:
    const Threading::ApartmentScope m_apartment;
    SimulatedPositioner m_device;

protected:
    VariantBool m_answer = VARIANT_FALSE;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_device);
    // This is the fixture's own reference to the instance, so setting it to null lets the instance
    // go. It is declared last and is released before the channel and the frame.
    ComPtr<IDtm> m_dtm = PositionerInstance::Create();
};

TEST_P(ReleaseThreadTests, InstanceMayGoWithinItsOwnRequest)
{
    // The reaction runs inside a call that the instance makes to its frame, so the reference goes
    // while that call has not yet returned.
    m_frame->reactions["OnProgress"] = [&] { m_dtm = nullptr; };
    Start();
    EXPECT_NE(m_frame->WaitForCall("OnProgress"), "");
    ExpectEnd();
}

TEST_P(ReleaseThreadTests, InstanceMayGoWhileItShutsDown)
{
    Start();
    m_dtm->PrepareToReleaseCommunication(&m_answer);
    // The shutdown has just been requested, and the test doesn't wait for the message that it is
    // complete.
    m_dtm = nullptr;
    ExpectEnd();
}

TEST_P(ReleaseThreadTests, InstanceMayGoWithoutAnAnswerOfTheChannel)
{
    // The first call gets its answer and the second one doesn't. The worker must therefore end
    // without the answer that it is waiting for.
    m_channel->SetReactions({HartChannel::Reaction::Answer, HartChannel::Reaction::HoldAnswer});
    Start();
    EXPECT_TRUE(ServeUntil([&] { return m_channel->TakeCalls().size() > 0; }));
    m_dtm = nullptr;
    ExpectEnd();
}

TEST_P(ReleaseThreadTests, InstanceMayGoWhenItIsReadyTo)
{
    // As with the progress message, the reference goes in the middle of the instance's own call,
    // but here no upload or report is running.
    m_frame->reactions["OnPreparedToReleaseCommunication"] = [&] { m_dtm = nullptr; };
    m_dtm->PrepareToReleaseCommunication(&m_answer);
    EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
    ExpectEnd();
}

TEST_P(ReleaseThreadTests, ChannelMayBeExchangedAgainAndAgain)
{
    for (int i = 0; i < 5; ++i) {
        Start();
        // Removes the calls of the round before, or the wait below could find an old message and
        // release the channel too early.
        m_frame->TakeCalls();
        m_dtm->PrepareToReleaseCommunication(&m_answer);
        m_dtm->PrepareToReleaseCommunication(&m_answer); // It is under way.
        EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
        m_dtm->ReleaseCommunication(&m_answer);
        Connect();
    }
}

INSTANTIATE_TEST_SUITE_P(Work, ReleaseThreadTests, Values("upload", "report"),
                         [](const auto& test) { return std::string(test.param); });

} // namespace
