/*
 * Holds the report of one valve at a fixed point and checks what is possible meanwhile.
 * BeginReport lets a number of answers through and keeps the next one back, so the first instance
 * stays busy until SendHeldAnswers. One test runs and cancels a procedure on the second valve in
 * that time, and the other ends the connection in the middle of the report.
 */
#include "framework/FunctionManager.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "tests/core/PositionerInstance.h"

#include <fstream>
#include <gmock/gmock.h>

using namespace testing;

namespace {

/// The tool has two valves on one thread, and begins a report of the first.
class ReportThreadTests : public Test
{
protected:
    ReportThreadTests()
    {
        // Stands in for the external program: it writes a small file to the path in its second
        // argument and reports success, so a report can be completed without the real program.
        TestMachine().onRunProgram = [](const auto& run) {
            std::ofstream(NativePath(run.arguments[1])) << "%%EOF";
            return 0;
        };
        EXPECT_TRUE(m_first.Connect() && m_second.Connect());
    }
    // The test machine outlives the fixture, so the handler would otherwise stay in place for
    // later tests.
    ~ReportThreadTests() override { TestMachine().onRunProgram = nullptr; }

    /// Returns when the device is being read and the next answer is held back.
    void BeginReport()
    {
        using enum HartChannel::Reaction;
        // 20 calls are answered and the 21st is held, so the wait below ends at 21. Earlier calls
        // are taken away first, because they would be counted too. TakeCalls empties the list,
        // which is why the sizes are added up.
        std::deque<HartChannel::Reaction> reactions(20, Answer);
        reactions.push_back(HoldAnswer);
        m_first.channel->TakeCalls();
        m_first.channel->SetReactions(reactions);
        EXPECT_FALSE(m_first.instance.BeginFunction(ParametersReportFunction).IsEmpty());
        std::size_t count = 0;
        EXPECT_TRUE(ServeUntil([&] { return (count += m_first.channel->TakeCalls().size()) == reactions.size(); }));
    }
    // True means that the procedure was started, not that it has ended.
    static bool RunMethod(const PositionerInstance& positioner)
    {
        VariantBool isStarted = VARIANT_FALSE;
        positioner.instance.Get<IMethodInteraction>()->RunMethod(OnlineControl, u"fPreSP", &isStarted);
        return IsTrue(isStarted);
    }
    static bool IsBusy(const PositionerInstance& positioner)
    {
        Variant isBusy;
        positioner.instance.Get<IDTMBaseServices>()->GetProperty(Ui::Property::IsDeviceBusy, &isBusy);
        return ToText(isBusy) == u"1";
    }

    PositionerInstance m_first;
    PositionerInstance m_second;
};

TEST_F(ReportThreadTests, UserCanCancelAProcedureOfAnotherValve)
{
    BeginReport();
    EXPECT_TRUE(RunMethod(m_second));
    VariantBool isDone = VARIANT_FALSE;
    m_second.instance.Get<IMethodInteraction>()->CancelMethod(&isDone);
    EXPECT_TRUE(ServeUntil([&] { return !IsBusy(m_second); }));
    // In the valve that is being read, a procedure would begin much later.
    EXPECT_TRUE(IsBusy(m_first));
    EXPECT_FALSE(RunMethod(m_first));

    // The report must still be open while the answer is held. Once the answer is sent, it must end
    // with success and leave the valve free.
    EXPECT_THAT(m_first.frame->calls, Not(Contains(StartsWith("OnInvokedFunctionFinished"))));
    m_first.channel->SendHeldAnswers();
    EXPECT_THAT(m_first.frame->WaitForCall("OnInvokedFunctionFinished"), EndsWith("yes)"));
    EXPECT_FALSE(IsBusy(m_first));
}

TEST_F(ReportThreadTests, ReportEndsBeforeTheConnection)
{
    BeginReport();
    m_first.frame->TakeCalls();
    VariantBool isAccepted = VARIANT_FALSE;
    m_first.instance.Get<IDtm>()->PrepareToReleaseCommunication(&isAccepted);
    m_first.channel->SendHeldAnswers();
    EXPECT_NE(m_first.frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
    // The calls are looked at as soon as the release is announced, so the report must have ended
    // by then, and without success.
    EXPECT_THAT(m_first.frame->calls, Contains(AllOf(StartsWith("OnInvokedFunctionFinished"), EndsWith("no)"))));
    // BeginReport has already taken its own 21 calls, so these are the ones made since then.
    EXPECT_THAT(m_first.channel->TakeCalls(), SizeIs(Lt(20U))) << "It reads no further.";
}

} // namespace
