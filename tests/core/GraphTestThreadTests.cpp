#include "core/CustomViews.h"
#include "core/GraphTests.h"
#include "core/MethodRuns.h"
#include "core/OnlineSession.h"
#include "device_model/DataMethods.h"
#include "device_model/IHistogramDataCallback.h"
#include "device_model/ITestResposneCallback.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodStore.h"
#include "positioner/ParameterIds.h"
#include "tests/core/WorkerFixture.h"
#include "tests/device_model/methods/FakeMethod.h"

using namespace testing;

namespace {

constexpr std::int32_t TestId = 20027;

class FakeGraphTest final : public FakeMethod, public IGraphTest
{
public:
    using Body = std::function<void(ITestResposneCallback& window, IVirtualMemory& dataSet)>;
    explicit FakeGraphTest(Body body) : FakeMethod(TestId, u"fFullStrokeTime"), m_body(std::move(body)) {}
    void RunTest(ITestResposneCallback& callback, IVirtualMemory& dataSet) override { m_body(callback, dataSet); }
    void Execute(std::u16string_view, IMethod*) override { ADD_FAILURE(); }
    void Cancel() override { ++cancelCount; }

    inline static std::atomic<int> cancelCount = 0;

private:
    const Body m_body;
};

class TravelHistogram final : public FakeMethod, public IHistogramReader
{
public:
    TravelHistogram() : FakeMethod(20024, u"fTvlHistogram") {}
    void ReadHistogram(IHistogramDataCallback& callback, IVirtualMemory&) override
    {
        callback.AddValues(std::array{0.0F, 10.0F}, std::array{25.0F, 0.1F});
    }
};

class GraphTestThreadTests : public WorkerFixture
{
public:
    GraphTestThreadTests()
    {
        m_instance->GetUIManager().RegisterControl(CompareControl, u"compare", m_window.Get());
        m_tests.SetCompareViewStatus(true);
    }

    /// Returns when the worker is done with it.
    void Run(FakeGraphTest::Body body)
    {
        m_worker->GetDevice().GetModel().GetMethodStore().AddMethod(std::make_unique<FakeGraphTest>(std::move(body)));
        m_tests.QueueStepTest(TestId);
        EXPECT_TRUE(ServeUntil([this] { return !m_tests.IsTestRunning(); }));
    }

    /// What the window has heard of tests and of the device's data.
    std::vector<std::string> GetTestUpdates() const
    {
        GetUpdates(); // Now the window has heard all.
        std::vector<std::string> updates = m_window->updates;
        std::erase_if(updates, [](const std::string& update) { return !update.starts_with("10000"); });
        for (std::string& update : updates)
            update.erase(update.find_last_not_of("\r\n") + 1);
        return updates;
    }

    std::vector<std::string> TakeDialogs() const
    {
        std::vector<std::string> dialogs = m_frame->TakeCalls();
        std::erase_if(dialogs, [](const std::string& call) {
            return !call.starts_with("UserDialog") && !call.starts_with("OnErrorMessage");
        });
        return dialogs;
    }

    const ComPtr<FakeControl> m_window = MakeCom<FakeControl>();
    CGraphTests m_tests{*m_worker};
};

} // namespace

TEST_F(GraphTestThreadTests, WindowShowsTheTest)
{
    Run([](ITestResposneCallback& window, IVirtualMemory& dataSet) {
        window.AcknowledgeMessageWithCancel(u"The valve will move.");
        dataSet.GetPrimitiveParameter(ParameterIds::lvStepTpAxisMinVal).GetValueWrapper().SetInt8(-20);
        window.SendXAxisInfo(0.5, 0, 90);
        window.SendYAxisInfo(dataSet);
        window.SendTestResponseData(50, 49.5);
    });
    EXPECT_THAT(
        GetTestUpdates(),
        ElementsAre("1000005 ", "1000008 ", "1000002 <xAxisInfo xIncrement=\"0.5\" min=\"0\" max=\"90\"/>",
                    "1000003 <yAxisInfo yApAxisMin=\"-10\" yApAxisMax=\"110\" yTpAxisMin=\"-20\" yTpAxisMax=\"110\"/>",
                    "1000004 <TestResponseData tp=\"50\" ap=\"49.5\"/>", "1000006 "));
    EXPECT_THAT(TakeDialogs(), ElementsAre(HasSubstr("The valve will move.")));
}

/// The user hears of an end that he has not brought about himself.
TEST_F(GraphTestThreadTests, TestEndsEarly)
{
    const struct
    {
        const char* reason;
        FakeGraphTest::Body body;
        Matcher<std::vector<std::string>> dialogs;
    } cases[] = {
        {"the user doesn't confirm it",
         [this](auto& window, auto&) {
             m_frame->pressedButtons = {Fdt::DefaultButton::Cancel};
             window.AcknowledgeMessageWithCancel(u"Go on?");
             ADD_FAILURE();
         },
         ElementsAre(HasSubstr("Go on?"))},
        {"the window closes",
         [this](auto& window, auto&) {
             m_tests.SetCompareViewStatus(false);
             window.Wait(std::chrono::seconds(0));
             ADD_FAILURE();
         },
         IsEmpty()},
        {"the window closes before the question",
         [this](auto& window, auto&) {
             m_tests.SetCompareViewStatus(false);
             window.AcknowledgeMessageWithCancel(u"Go on?");
             ADD_FAILURE();
         },
         IsEmpty()},
        {"the window closes, and another opens at once",
         [this](auto& window, auto&) {
             m_tests.SetCompareViewStatus(false);
             m_tests.SetCompareViewStatus(true);
             window.Wait(std::chrono::seconds(0));
             ADD_FAILURE();
         },
         IsEmpty()},
        {"somebody cancels it", [](auto&, auto&) { throw cancel_exception(); }, IsEmpty()},
        {"the device doesn't answer",
         [](auto&, auto&) { throw CBaseException(SourceLocation(), Text(u"No answer."), Text()); },
         ElementsAre(HasSubstr("GRAPH_TEST_FAILED"))},
    };
    for (const auto& [reason, body, dialogs] : cases) {
        SCOPED_TRACE(reason);
        m_tests.SetCompareViewStatus(true);
        Run(body);
        EXPECT_THAT(TakeDialogs(), dialogs);
        EXPECT_EQ(GetTestUpdates().back(), "1000006 ");
    }
}

/// The valve must not move when nobody watches it any more.
TEST_F(GraphTestThreadTests, ATestNeverStartsWhenItsWindowClosesBefore)
{
    Block(); // with a calibration, say
    m_worker->GetDevice().GetModel().GetMethodStore().AddMethod(
        std::make_unique<FakeGraphTest>([](auto&, auto&) { ADD_FAILURE(); }));
    m_tests.QueueStepTest(TestId);
    m_tests.SetCompareViewStatus(false);
    EXPECT_FALSE(m_tests.IsTestRunning());
    m_tests.SetCompareViewStatus(true);
    Unblock();
    Finish();
}

/// The user closes the window of a method that waits until the test has ended.
TEST_F(GraphTestThreadTests, TestGoesOnWhenTheMethodOfAnotherWindowIsCancelled)
{
    CMethodRuns methods(*m_worker);
    FakeGraphTest::cancelCount = 0;
    Run([&](auto&, auto&) {
        EXPECT_TRUE(methods.Start(OnlineControl, u"fReadDiagVariables"));
        methods.Cancel();
    });
    EXPECT_EQ(FakeGraphTest::cancelCount, 0);
}

/// It must take the valve out of its test mode, so it needs the connection.
TEST_F(GraphTestThreadTests, ReleaseCancelsATestWhileTheConnectionStands)
{
    bool isConnected = false;
    Run([&](auto&, auto&) {
        m_worker->StartShutdown();
        WaitForHandlePumping(m_worker->GetDevice().GetModel().GetMethodEnvironment().closing);
        isConnected = m_worker->GetDevice().GetModel().GetIdentificationService().IsExpectedDeviceTypeConnected();
        throw cancel_exception();
    });
    EXPECT_TRUE(isConnected);
    EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
}

TEST_F(GraphTestThreadTests, MethodsLeaveAnotherDeviceAlone)
{
    m_device.GetMemory().SetNumber(DeviceMemory::GetId(u"device_type"), 12);
    Run([](auto&, auto&) { ADD_FAILURE(); });
    CMethodRuns(*m_worker).Start(CompareControl, u"fFullStrokeTime");
    Run([](auto&, auto&) { ADD_FAILURE(); });
    EXPECT_THAT(GetTestUpdates(), ElementsAre("1000005 ", "1000006 ", "1000005 ", "1000006 "));
    EXPECT_THAT(m_window->updates, Contains("5001 "));
}

/// The user has chosen the test for the valve that the window shows.
TEST_F(GraphTestThreadTests, TestIsNotRunOnTheNextValve)
{
    int runs = 0;
    const auto run = [&] { Run([&](auto&, auto&) { ++runs; }); };
    run();
    m_channel->SetPluggedIn(false);
    m_worker->RunNext([this] { COnlineSession(*m_worker).ReadParameter(ParameterIds::vDevDiagParm11); });
    m_channel->SetPluggedIn(true);
    DeviceMemory& device = m_device.GetMemory();
    device.SetNumber(ParameterIds::device_id, device.GetNumber(ParameterIds::device_id) + 1);
    run();
    EXPECT_EQ(runs, 1);
    run();
    EXPECT_EQ(runs, 2);
}

TEST_F(GraphTestThreadTests, ViewGetsItsHistogram)
{
    m_worker->GetDevice().GetModel().GetMethodStore().AddMethod(std::make_unique<TravelHistogram>());
    QueueRefreshCustomView(*m_worker, 2000100);
    Run([](auto&, auto&) {});
    EXPECT_THAT(GetTestUpdates(),
                Contains("1000001 <GraphData viewId=\"2000100\"><Channel1><StepValue x=\"0\" y=\"25\"/>"
                         "<StepValue x=\"10\" y=\"0.100000001490116119\"/></Channel1></GraphData>"));
}

TEST_F(GraphTestThreadTests, ViewHearsWhenNothingCouldBeRead)
{
    m_channel->SetPluggedIn(false);
    QueueRefreshCustomView(*m_worker, 2000100);
    QueueRefreshCustomView(*m_worker, 2000003);
    Run([](auto&, auto&) {});
    EXPECT_THAT(GetTestUpdates(), IsSupersetOf({"1000001 <GraphData viewId=\"2000100\" available=\"0\"/>",
                                                "1000000 <GridView viewId=\"2000003\" available=\"0\"/>"}));
}

TEST_F(GraphTestThreadTests, ViewFollowsTheResetOfItsHistogram)
{
    CMethodStore& methods = m_worker->GetDevice().GetModel().GetMethodStore();
    methods.AddMethod(std::make_unique<TravelHistogram>());
    methods.AddMethod(std::make_unique<FakeMethod>(20042, u"fTravelHistogramReset"));
    CMethodRuns(*m_worker).Start(OnlineControl, u"fTravelHistogramReset");
    Run([](auto&, auto&) {}); // The refresh is queued behind this.
    Run([](auto&, auto&) {});
    EXPECT_THAT(GetTestUpdates(), Contains(StartsWith("1000001 <GraphData viewId=\"2000100\"><Channel1>")));
}
