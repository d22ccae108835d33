#include "core/CustomViews.h"
#include "core/GraphTests.h"
#include "core/MethodRuns.h"
#include "core/ParameterAccess.h"
#include "core/Transfers.h"
#include "core/reports/Reports.h"
#include "device_model/ParameterFactory.h"
#include "device_model/PrimitiveParameter.h"
#include "positioner/ParameterIds.h"
#include "runtime/Conversions.h"
#include "tests/core/WorkerFixture.h"
#include "tests/device_model/methods/FakeMethod.h"
#include "tests/support/ManualClock.h"

#include <algorithm>
#include <thread>

using namespace std::chrono_literals;
using namespace testing;

namespace {

constexpr std::int32_t ParameterWithActions = 900000;

constexpr std::int32_t actionAfterEdit[] = {20004};
constexpr ParameterDefinition parameterWithActions = {ParameterWithActions,
                                                      u"edited",
                                                      EValueType::UInt8,
                                                      ParameterHandling::ReadWrite,
                                                      {.actions = {.preEdit = 20004, .postEdit = actionAfterEdit}}};
constexpr std::u16string_view listOfControls = u"<ListOfControls><Control tag='900000'/></ListOfControls>";

/// Tells its control that it has finished, as every device method does.
class SelfTest final : public FakeMethod
{
public:
    explicit SelfTest(IControlNotifier& controls) : FakeMethod(20004, u"fSelfTest"), m_controls(controls) {}

    void Execute(std::u16string_view controlKey, IMethod*) override
    {
        if (!controlKey.empty())
            m_controls.NotifyControl(controlKey, UpdateCode::MethodFinished, {});
    }

private:
    IControlNotifier& m_controls;
};

/// The user closes the window right before other threads can reach the method.
class LeftMethod final : public FakeMethod
{
public:
    explicit LeftMethod(CMethodRuns& runs) : FakeMethod(20003, u"fLeft"), m_runs(runs) {}

    void ForgetCancel() override { m_runs.Cancel(); }
    void Execute(std::u16string_view, IMethod*) override { ADD_FAILURE(); }

private:
    CMethodRuns& m_runs;
};

class BrokenMethod final : public FakeMethod
{
public:
    BrokenMethod() : FakeMethod(900001, u"fBroken") {}

    void Execute(std::u16string_view, IMethod*) override { throw std::runtime_error("no memory"); }
};

class RequestEndThreadTests : public WorkerFixture
{
public:
    RequestEndThreadTests()
    {
        IDeviceModel& model = m_worker->GetDevice().GetModel();
        CParameterFactory(model.GetParameters().GetVirtualMemory(DataSetId::Online))
            .CreateParameter(parameterWithActions);
        model.GetMethodStore().AddMethod(std::make_unique<SelfTest>(m_instance->GetUIManager()));
        model.GetMethodStore().AddMethod(std::make_unique<BrokenMethod>());
    }

    bool Edit(EditSessionAction action, const Text& text)
    {
        return m_parameterAccess.ManageEditSession(DataSetCode::Online, action, text);
    }

    void FinishShutdown()
    {
        Unblock();
        EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
    }

    /// Returns what a notification says about the identity of the device.
    static std::string Describe(std::string_view update)
    {
        if (update.starts_with("150"))
            return "locked ";
        return update == "151 1" ? "found " : update == "151 2" ? "missing " : "";
    }

    CTransfers m_transfers{*m_worker};
    CGraphTests m_graphTests{*m_worker};
    CMethodRuns m_methodRuns{*m_worker};
    CReports m_reports{*m_worker};
    CParameterAccess m_parameterAccess{*m_worker, m_transfers, m_methodRuns};
};

struct Request
{
    const char* name;
    bool (*start)(RequestEndThreadTests& test);
    /// The code of the notification that a user interface waits for.
    std::string end;
    /// The event that the frame waits for.
    std::string frameEvent = "-";
    /// Whether the end is told although nothing was accepted. It must not be told when the answer is enough: a user
    /// interface would take it for the end of what it starts next.
    bool isRefusalTold = false;
};

const Request requests[] = {
    {"upload", [](auto& test) { return test.m_transfers.Request(CTransfers::Upload, u"id"); }, "503 ",
     "OnUploadFinished(id, "},
    {"download", [](auto& test) { return test.m_transfers.Request(CTransfers::Download, u"id"); }, "502 ",
     "OnDownloadFinished(id, "},
    {"apply online edits", [](auto& test) { return !test.Edit(EditSessionAction::Commit, {}); }, "2002 ", "-", true},
    {"methods before an edit",
     [](auto& test) { return test.Edit(EditSessionAction::RunPreEditActions, listOfControls); }, "1601 "},
    {"methods after an edit", [](auto& test) { return test.Edit(EditSessionAction::RunPostEditActions, u"900000"); },
     "1601 "},
    {"device method", [](auto& test) { return test.m_methodRuns.Start(OnlineControl, u"fSelfTest"); }, "5001 "},
    {"device method that fails before it begins",
     [](auto& test) { return test.m_methodRuns.Start(OnlineControl, u"fBroken"); }, "5001 "},
    {"graph test",
     [](auto& test) {
         test.m_graphTests.QueueStepTest(20027);
         return true;
     },
     "1000006 ", "-", true},
    {"histogram",
     [](auto& test) {
         QueueRefreshCustomView(*test.m_worker, 2000100);
         return true;
     },
     "1000001 ", "-", true},
    {"log",
     [](auto& test) {
         QueueRefreshCustomView(*test.m_worker, 2000003);
         return true;
     },
     "1000000 ", "-", true},
    {"report",
     [](auto& test) {
         test.m_reports.CreateOfParameters(UserRoles::All, u"id");
         return true;
     },
     "-", "OnInvokedFunctionFinished(id, ", true},
};

} // namespace

class EveryRequestThreadTests : public RequestEndThreadTests, public WithParamInterface<Request>
{
protected:
    /// False also when the refusal is an exception.
    bool Start()
    {
        try {
            return GetParam().start(*this);
        } catch (const CBaseException&) {
            return false;
        }
    }

    void ExpectEnds(std::ptrdiff_t count)
    {
        const auto countThose = [](const std::vector<std::string>& texts, std::string_view beginning) {
            return std::ranges::count_if(texts, [&](const auto& text) { return text.starts_with(beginning); });
        };
        EXPECT_EQ(countThose(GetUpdates(), GetParam().end), GetParam().end == "-" ? 0 : count);
        EXPECT_EQ(countThose(m_frame->calls, GetParam().frameEvent), GetParam().frameEvent == "-" ? 0 : count);
    }
};

TEST_P(EveryRequestThreadTests, ServedOneEndsOnce)
{
    EXPECT_TRUE(Start());
    Finish();
    ExpectEnds(1);
}

TEST_P(EveryRequestThreadTests, FailedOneEndsOnce)
{
    m_channel->SetReactions(std::deque(100, HartChannel::Reaction::Fail));
    EXPECT_TRUE(Start());
    Finish();
    ExpectEnds(1);
}

TEST_P(EveryRequestThreadTests, RemovedOneEndsOnce)
{
    Block();
    EXPECT_TRUE(Start());
    m_worker->StartShutdown();
    FinishShutdown();
    ExpectEnds(1);
}

TEST_P(EveryRequestThreadTests, RefusedOneLeavesNobodyWaiting)
{
    Block();
    m_worker->StartShutdown();
    Start();
    FinishShutdown();
    ExpectEnds(GetParam().isRefusalTold);
}

INSTANTIATE_TEST_SUITE_P(Requests, EveryRequestThreadTests, ValuesIn(requests), [](const auto& test) {
    std::string name = test.param.name;
    std::ranges::replace(name, ' ', '_');
    return name;
});

TEST_F(RequestEndThreadTests, ReadThatHasFailedCanBeRepeated)
{
    m_transfers.Request(CTransfers::Upload, u"id"); // Only an instance that is online reads single parameters.
    Finish();
    const auto read = [this] {
        return m_parameterAccess.RequestParameterRead(DataSetCode::Online, u"page", ParameterIds::message, false);
    };

    EXPECT_TRUE(read());
    Finish();
    m_channel->SetReactions({HartChannel::Reaction::Fail});
    EXPECT_TRUE(read());
    Finish();
    EXPECT_TRUE(read());
}

// The page would show the old values as if they were current.
TEST_F(RequestEndThreadTests, ValuesThatNobodyWillReadAreNotAvailable)
{
    m_transfers.Request(CTransfers::Upload, u"id");
    Finish();
    Block();
    m_worker->StartShutdown();
    EXPECT_FALSE(
        m_parameterAccess.RequestParameterRead(DataSetCode::Online, u"page", ParameterIds::vDevValveParm08, false));
    FinishShutdown();

    const std::int32_t neighbour = ParameterIds::vDevValveParm0C;
    EXPECT_FALSE(m_worker->GetDevice().GetDataSet(DataSetId::Online).GetPrimitiveParameter(neighbour).IsValueValid());
    EXPECT_THAT(GetUpdates(), Contains("100 " + std::to_string(neighbour)));
}

// Its pages would wait for a user interface that has gone, and everybody else for the method.
TEST_F(RequestEndThreadTests, CancelledMethodThatWaitsNeverBegins)
{
    Block();
    EXPECT_TRUE(m_methodRuns.Start(OnlineControl, u"fReadDiagVariables"));
    m_methodRuns.Cancel();
    Unblock();
    Finish();
    EXPECT_THAT(GetUpdates(), AllOf(Contains(StartsWith("5001")), Not(Contains(StartsWith("5000")))));
}

// The next window would take it for the end of its own method, and all work with the device would wait for an answer to
// a page that nobody sees.
TEST_F(RequestEndThreadTests, MethodCancelledDuringTheCheckOfItsDeviceTellsNoLateEnd)
{
    m_channel->SetReactions({HartChannel::Reaction::HoldAnswer});
    EXPECT_TRUE(m_methodRuns.Start(OnlineControl, u"fSelfTest"));
    EXPECT_TRUE(ServeUntil([this] { return !m_channel->TakeCalls().empty(); }));
    m_methodRuns.Cancel();
    m_channel->SendHeldAnswers();
    Finish();
    EXPECT_THAT(GetUpdates(), Not(Contains(StartsWith("5001"))));
}

TEST_F(RequestEndThreadTests, MethodThatIsCancelledWhileItBeginsEndsAtOnce)
{
    m_worker->GetDevice().GetModel().GetMethodStore().AddMethod(std::make_unique<LeftMethod>(m_methodRuns));
    EXPECT_TRUE(m_methodRuns.Start(OnlineControl, u"fLeft"));
    Finish();
}

TEST_F(RequestEndThreadTests, UserHearsOfChangesThatAreNoLongerWritten)
{
    Block();
    m_parameterAccess.SetParameterValue(DataSetCode::Online, ParameterIds::message, u"LAST CHANGE");
    m_worker->StartShutdown();
    Edit(EditSessionAction::Commit, {});
    FinishShutdown();
    EXPECT_THAT(m_frame->calls, Contains(HasSubstr("CHANGES_NOT_WRITTEN")));
}

TEST_F(RequestEndThreadTests, EditActionsAreRefusedWhileTooManyWait)
{
    m_parameterAccess.SetMaxRequestCount(2);
    Block();
    const Text status = u"<CommandIdentifier commandNumber='48' commandTransaction='0'/>";
    EXPECT_TRUE(Edit(EditSessionAction::ExecuteCommand, status));
    EXPECT_TRUE(Edit(EditSessionAction::ExecuteCommand, status));
    EXPECT_FALSE(Edit(EditSessionAction::ExecuteCommand, status));
    m_worker->StartShutdown();
    FinishShutdown();
}

/// The user interfaces are told that the connection is gone, and ask for another check. Another device may answer then.
TEST_F(RequestEndThreadTests, LostConnectionIsMadeAgain)
{
    const auto check = [this] {
        Edit(EditSessionAction::CheckConsistency, {});
        Finish();
        return m_parameterAccess.RequestParameterRead(DataSetCode::Online, u"page", ParameterIds::message, false);
    };
    EXPECT_TRUE(check());
    Finish();
    m_channel->SetReactions({HartChannel::Reaction::AbortConnection});
    EXPECT_TRUE(m_parameterAccess.RequestParameterRead(DataSetCode::Online, u"page", ParameterIds::message, false));
    Finish();
    EXPECT_TRUE(check());
    Finish();

    m_device.GetMemory().SetNumber(DeviceMemory::GetId(u"device_type"), 12);
    m_channel->SetReactions({HartChannel::Reaction::AbortConnection});
    EXPECT_TRUE(m_parameterAccess.RequestParameterRead(DataSetCode::Online, u"page", ParameterIds::message, false));
    Finish();
    EXPECT_FALSE(check());
}

/// The windows repeat the check by themselves, so it must not disturb the user again and again.
TEST_F(RequestEndThreadTests, UserIsToldOncePerAttemptOfHisOwn)
{
    const auto plugIn = [this](bool isPluggedIn) { return [=, this] { m_channel->SetPluggedIn(isPluggedIn); }; };
    const auto setType = [this](double type) {
        return [=, this] {
            m_channel->SetPluggedIn(true);
            m_device.GetMemory().SetNumber(DeviceMemory::GetId(u"device_type"), type);
        };
    };
    const double type = m_device.GetMemory().GetNumber(DeviceMemory::GetId(u"device_type"));
    const struct
    {
        const char* name;
        std::function<void()> prepare;
        Text reason;
        std::string heard;
    } steps[] = {
        {"the line is dead", plugIn(false), u"", "locked missing dialog missing "},
        {"a window tries again", [] {}, RepeatedCheck, "missing missing "},
        {"the user tries again", [] {}, u"", "locked missing dialog missing "},
        {"the device is back", plugIn(true), RepeatedCheck, "found found "},
        {"nothing to check", [] {}, RepeatedCheck, "found "},
        {"the line is dead again",
         [this] {
             m_channel->SetPluggedIn(false);
             m_worker->GetDevice().CloseConnection();
         },
         RepeatedCheck, "locked missing message missing "},
        {"another device is there", setType(12), RepeatedCheck, "missing message missing "},
        {"it is still there", [] {}, RepeatedCheck, "missing missing "},
        {"it has been removed", plugIn(false), RepeatedCheck, "missing missing "},
        {"the user has replaced it", setType(type), RepeatedCheck, "found found "},
    };
    std::string heard;
    const auto listen = [&] {
        for (const std::string& update : GetUpdates())
            heard += Describe(update);
        m_control->updates.clear();
    };
    m_frame->reactions["UserDialog"] = [&] {
        listen();
        heard += "dialog ";
    };
    m_frame->reactions["OnErrorMessage"] = [&] {
        listen();
        heard += "message ";
    };
    for (const auto& [name, prepare, reason, expected] : steps) {
        SCOPED_TRACE(name);
        prepare();
        listen();
        heard.clear();
        EXPECT_TRUE(Edit(EditSessionAction::CheckConsistency, reason));
        Finish();
        listen();
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(RequestEndThreadTests, CheckThatNeverBeginsEndsAllTheSame)
{
    Block();
    EXPECT_TRUE(Edit(EditSessionAction::CheckConsistency, {}));
    m_worker->RemoveRequests(CommandRequest::Kind::Other);
    EXPECT_THAT(GetUpdates(), Contains("151 2").Times(1));
    m_worker->StartShutdown();
    Edit(EditSessionAction::CheckConsistency, {});
    EXPECT_THAT(GetUpdates(), Contains("151 2").Times(2));
    FinishShutdown();
}

TEST_F(RequestEndThreadTests, ValuesOfALostDeviceAreReadAgain)
{
    m_transfers.Request(CTransfers::Upload, u"first"); // The online values are consistent now.
    Finish();
    m_channel->SetReactions({HartChannel::Reaction::AbortConnection});
    m_transfers.Request(CTransfers::Upload, u"second");
    Finish();
    Edit(EditSessionAction::CheckConsistency, {});
    Finish();
    EXPECT_THAT(GetUpdates(), Contains("142 success"));
}

/// Whether it leaves a command without an answer, or the end of the connection.
TEST_F(RequestEndThreadTests, SilentChannelIsGivenUpAfterAWhile)
{
    using enum HartChannel::Reaction;
    ManualClock clock;
    const std::jthread time([&](const std::stop_token& stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(1ms))
            clock.Advance(50ms);
    });

    m_channel->SetReactions({Answer, HoldAnswer});
    m_transfers.Request(CTransfers::Upload, u"command");
    EXPECT_NE(m_frame->WaitForCall("OnProgress"), "");
    const auto start = clock.Now();
    m_worker->StartShutdown();
    EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
    EXPECT_LT(clock.Now() - start, 10min);
    m_frame->TakeCalls();

    m_worker->GetDevice().SetCommunication();
    m_worker->Start();
    m_transfers.Request(CTransfers::Upload, u"all answered");
    Finish();
    m_channel->SetReactions({HoldAnswer});
    m_worker->StartShutdown();
    EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
}

/// They hear of the lost connection, and would take a failure for one of their own.
TEST_F(RequestEndThreadTests, UserInterfacesMayAskWhileTheConnectionCloses)
{
    Block();
    m_worker->StartShutdown();
    EXPECT_NO_THROW(Edit(EditSessionAction::CheckConsistency, {}));
    FinishShutdown();
}

TEST_F(RequestEndThreadTests, CollectionsHaveNoMethodsAfterAnEdit)
{
    EXPECT_FALSE(
        Edit(EditSessionAction::RunPostEditActions, CConversions::long_to_string(CollectionIds::primary_variable)));
}

TEST_F(RequestEndThreadTests, CancelOfACheckThatReadsNothingIsForgotten)
{
    Block();
    Edit(EditSessionAction::CheckConsistency, {});
    Edit(EditSessionAction::CancelConsistencyUpload, u"CancelConsistencyUpload");
    m_worker->RemoveRequests(CommandRequest::Kind::Other);
    Unblock();
    Edit(EditSessionAction::CheckConsistency, {});
    Finish();
    EXPECT_THAT(GetUpdates(), Contains("142 success"));
}

/// As it does when it closes. Its own reads may still wait then.
TEST_F(RequestEndThreadTests, ClosingUserInterfaceEndsTheConsistencyUpload)
{
    m_frame->reactions["OnProgress"] = [this] {
        m_frame->reactions.clear();
        m_parameterAccess.RequestParameterRead(DataSetCode::Online, u"page", ParameterIds::message, false);
        const Text page = u"page";
        m_parameterAccess.CancelRequests(CommandRequest::Kind::ReadParameter, &page);
        Edit(EditSessionAction::CancelConsistencyUpload, u"CancelConsistencyUpload");
    };
    Edit(EditSessionAction::CheckConsistency, {});
    Finish();
    EXPECT_THAT(GetUpdates(), Contains("142 canceled"));
}

TEST_F(RequestEndThreadTests, UserHearsOfNoFailureWhenHeCancelsAWaitingTransfer)
{
    Block();
    EXPECT_TRUE(m_transfers.Request(CTransfers::Upload, u"id"));
    m_transfers.Cancel(u"id");
    m_worker->StartShutdown();
    FinishShutdown();
    EXPECT_THAT(GetUpdates(), AllOf(Contains("503 Canceled").Times(1), Not(Contains("503 Failed"))));
    EXPECT_THAT(m_frame->calls, Not(Contains(AnyOf(StartsWith("OnErrorMessage"), StartsWith("OnUploadFinished")))));
}
