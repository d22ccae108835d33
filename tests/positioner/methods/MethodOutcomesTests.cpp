#include "device_model/DataMethods.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/ParameterState.h"
#include "platform/files/Paths.h"
#include "positioner/ParameterIds.h"
#include "tests/support/MethodFixture.h"
#include "tests/support/ResponseWindow.h"

#include <functional>
#include <gmock/gmock.h>

namespace {

using namespace ParameterIds;
using testing::Contains;
using testing::HasSubstr;

constexpr std::int32_t restoreFactorySettings = 176;

/// What the user reads about the end of a method, with the texts that are installed.
class MethodOutcomesTests : public MethodFixture
{
protected:
    MethodOutcomesTests()
    {
        model.GetMethodEnvironment().factoryDefaultGuard = SimulatedPositioner::factoryDefaultGuard;
    }
    static void SetUpTestSuite()
    {
        GetLanguageSupport().SetLanguageFromFile(
            CombinePath(GetModuleDirectory(&restoreFactorySettings), u"NLS/Language.xml"), u"9", false);
    }
    static void TearDownTestSuite() { GetLanguageSupport().Clear(); }

    /// Returns the pages, messages and errors.
    std::vector<std::string> RunAndRead(std::u16string_view name)
    {
        IOperations& operations = model.GetOperations();
        const std::int32_t id = operations.GetMethodByName(name)->GetId();
        ResponseWindow window;
        user.pages.clear();
        operations.UseMethod(id, [&](IMethod& method) {
            if (auto* const test = dynamic_cast<IGraphTest*>(&method))
                test->RunTest(window, GetOnlineValues());
            else
                method.Execute(OnlineControl, nullptr);
        });
        std::vector<std::string> words = instance.TakeEvents("error");
        words.insert(words.end(), user.pages.begin(), user.pages.end());
        words.insert(words.end(), window.messages.begin(), window.messages.end());
        return words;
    }

    void SimulateStatus() { positioner.Execute(31, std::array<std::uint8_t, 3>{526 >> 8, 526 & 0xFF, 1}); }
};

} // namespace

TEST_F(MethodOutcomesTests, AreTrueWhateverHappens)
{
    constexpr std::uint8_t accessRestricted = 16;
    constexpr std::uint8_t busy = 32;
    const auto breakDown = [&] { positioner.GetFaults().hasMalfunction = true; };
    const auto losePower = [&] { positioner.LosePower(); };
    const auto refuse = [&](std::int32_t command, std::uint8_t code) {
        return [=, this] { positioner.RefuseCommand(command, code, 100); };
    };
    const auto loseAnswer = [&] { line.LoseAnswers(0, 1); };
    const auto restartUnnoticed = [&] {
        After(48, 6, [=] {
            losePower();
            loseAnswer();
        });
    };
    const struct
    {
        std::u16string_view method;
        std::function<void()> strike;
        /// 0 strikes before the method starts.
        std::int32_t command;
        std::string outcome;
    } cases[] = {
        {u"device_self_test", [&] { positioner.GetFaults().hasSensorDefect = true; }, 0, "Position sensor defect"},
        {u"device_self_test", breakDown, 0, "Device malfunction"},
        {u"device_self_test", losePower, 41, "The device has restarted during the self-test"},
        {u"fAuto2", losePower, 160, "Failed to complete Calibration"},
        {u"fAuto2", restartUnnoticed, 160, "its former calibration is still in force"},
        {u"fAuto2", breakDown, 128, "Calibration Completed"},
        {u"fAuto2", refuse(190, accessRestricted), 0, "Calibration Completed"},
        {u"fFactoryDefault", breakDown, restoreFactorySettings, "The factory settings have been restored"},
        {u"fFactoryDefault", refuse(restoreFactorySettings, busy), 0, "lost its calibration"},
        {u"fReadDiagVariables", refuse(159, busy), 0, "The device has refused to send its values"},
        {u"fResetNonCriticalNvmFail", breakDown, 0, "The message has been reset"},
        {u"fResetNonCriticalNvmFail", refuse(190, accessRestricted), 0, "Response from the device"},
        {u"fPstNormalTest", losePower, 140, "The test was interrupted"},
        {u"fPstNormalTest", refuse(145, busy), 0, "the device has sent no result"},
        {u"fSpCalib4mA", refuse(129, accessRestricted), 45, "The input has been calibrated at 4 mA"},
        {u"fSpCalib4mA", loseAnswer, 40, "The calibration didn't end normally"},
        {u"fSpCalib4mA", refuse(40, busy), 45, "The calibration didn't end normally"},
    };
    const ValueBytes formerResult(GetOnlineValue(lvViewPstResultCode).GetSize());
    for (const auto& [method, strike, command, outcome] : cases) {
        SCOPED_TRACE(ToUtf8(method) + ": " + outcome);
        positioner.GetFaults() = {};
        GetOnlineValues().SetParameterRawValue(lvViewPstResultCode, formerResult);
        if (command == 0)
            strike();
        else
            After(command, 1, strike);
        EXPECT_THAT(RunAndRead(method), Contains(HasSubstr(outcome)));
        EXPECT_EQ(IsValueKnown(GetOnlineValues().GetPrimitiveParameter(lvViewPstResultCode)),
                  method != u"fPstNormalTest")
            << "the former result";
        for (const std::int32_t refused : {129, 145, 159, 190, restoreFactorySettings})
            positioner.RefuseCommand(refused, 0, 0);
        clock.Sleep(std::chrono::minutes(1));
    }
}

// The status doesn't show that a valve has no air, or is blocked.
TEST_F(MethodOutcomesTests, KeepTheLoopInManualAfterACalibrationThatDidNotSucceed)
{
    const std::pair<std::string, std::function<void()>> cases[] = {
        {"Failed to start Calibration", [&] { positioner.GetFaults().hasAir = false; }},
        {"Failed to complete Calibration", [&] { positioner.GetFaults().upperStop = 60; }},
        {"The calibration has ended, but", [&] { After(160, 1, [&] { line.LoseAnswers(0, 1); }); }},
    };
    for (const auto& [ending, strike] : cases) {
        for (const std::string answer : {"ok", "cancel"}) {
            SCOPED_TRACE(ending + ", " + answer);
            user.answers = {{ending, {answer}}};
            strike();
            const std::vector<std::string> words = RunAndRead(u"fAuto1");
            EXPECT_THAT(words, Contains(HasSubstr(ending)));
            EXPECT_THAT(words.back(), HasSubstr("Leave the loop in manual"));
            positioner.GetFaults() = {};
            EXPECT_THAT(RunAndRead(u"fAuto1").back(), HasSubstr("back to automatic")) << "the next try";
        }
    }
}

// He would put a valve without air back into service.
TEST_F(MethodOutcomesTests, KeepTheLoopInManualWhenNobodyHasSeenTheEndOfACalibration)
{
    positioner.GetFaults().hasAir = false;
    for (std::size_t lost = 1; lost <= 8; ++lost) {
        SCOPED_TRACE(lost);
        After(160, 1, [&] { line.LoseAnswers(0, lost); });
        EXPECT_THAT(RunAndRead(u"fAuto1"), testing::Not(Contains(HasSubstr("back to automatic"))));
        line.LoseAnswers(0, 0);
    }
}

// The next calibration resets the alarm that reports this, and is then refused.
TEST_F(MethodOutcomesTests, KeepTheLoopInManualWhenTheFormerCalibrationHasFailed)
{
    constexpr std::uint8_t accessRestricted = 16;
    positioner.GetFaults().upperStop = 60;
    RunAndRead(u"fAuto1");
    positioner.RefuseCommand(160, accessRestricted);
    EXPECT_THAT(RunAndRead(u"fAuto1").back(), HasSubstr("Leave the loop in manual"));
}

TEST_F(MethodOutcomesTests, KeepTheLoopInManualAfterADoubtfulCalibrationOfTheInput)
{
    for (const std::string answer : {"ok", "cancel"}) {
        SCOPED_TRACE(answer);
        user.answers = {{"The calibration didn't end normally", {answer}}};
        After(40, 1, [&] { line.LoseAnswers(0, 1); });
        const std::vector<std::string> words = RunAndRead(u"fSpCalib4mA");
        EXPECT_THAT(words, Contains(HasSubstr("Leave the loop in manual")));
        EXPECT_THAT(words, testing::Not(Contains(HasSubstr("back to automatic"))));
        EXPECT_THAT(RunAndRead(u"device_self_test").back(), HasSubstr("back to automatic")) << "the next procedure";
    }
}

TEST_F(MethodOutcomesTests, SayThatTheDeviceIsGoneWhileAPageShowsItsValues)
{
    user.onPage = [&] {
        if (user.pages.size() < 2)
            return;
        user.operations = nullptr; // He reads the page.
        line.LoseAnswers(0, 1);
    };
    const std::vector<std::string> words = RunAndRead(u"fReadPstInfo");
    EXPECT_THAT(words, Contains(HasSubstr("ended early. The device did not answer.")));
    EXPECT_THAT(words, Contains(testing::StartsWith("error")).Times(1));
}

TEST_F(MethodOutcomesTests, BeginNoCalibrationWhenAnyOfThreePollsFindsTheDeviceBusy)
{
    constexpr std::uint8_t testRunning = 0x04;
    for (const int busyPoll : {0, 1, 2}) {
        SCOPED_TRACE(busyPoll);
        std::vector<std::int32_t> commands;
        line.TakeCommands();
        line.onExchange = [&] {
            std::ranges::copy(line.TakeCommands(), std::back_inserter(commands));
            positioner.GetMemory().SetBits(device_specific_status_0, testRunning,
                                           std::ranges::count(commands, 48) == busyPoll);
        };
        EXPECT_THAT(RunAndRead(u"fAuto1"), Contains("The device is busy."));
        EXPECT_THAT(commands, testing::Not(Contains(160)));
    }
}

TEST_F(MethodOutcomesTests, WarnOfALostCalibrationOnceTheDeviceMayHaveObeyed)
{
    bool hasObeyed = false;
    for (std::size_t lost = 0; lost < 40; ++lost) {
        SCOPED_TRACE(lost);
        line.TakeCommands();
        line.LoseAnswers(lost, 1'000);
        const std::vector<std::string> words = RunAndRead(u"fFactoryDefault");
        hasObeyed = std::ranges::count(line.TakeCommands(), restoreFactorySettings) != 0;
        EXPECT_EQ(testing::Value(words, Contains(HasSubstr("lost its calibration"))), hasObeyed);
        line.LoseAnswers(0, 0);
        clock.Sleep(std::chrono::minutes(1));
    }
    EXPECT_TRUE(hasObeyed);
}

// A simulated malfunction must not hide the reason either.
TEST_F(MethodOutcomesTests, AreNotReadFromASimulatedStatus)
{
    SimulateStatus();
    positioner.GetMemory().SetBits(device_status, 0x80, true);
    for (const auto* method : {u"fAuto1", u"device_self_test", u"fSelfTest", u"fResetAutoFail", u"fPstNormalTest",
                               u"fNormalStep", u"fValveTraceTest"}) {
        line.TakeCommands();
        EXPECT_THAT(RunAndRead(method), Contains(HasSubstr("The device reports a simulated status")));
        std::vector<std::int32_t> commands = line.TakeCommands();
        std::erase_if(commands, [](std::int32_t command) { return command == 0 || command == 48; });
        EXPECT_THAT(commands, testing::IsEmpty()) << ToUtf8(method);
    }
}

TEST_F(MethodOutcomesTests, AreNotReadFromAStatusThatSomebodyBeginsToSimulate)
{
    for (const auto* method : {u"fAuto2", u"device_self_test"}) {
        After(48, 1, [&] { SimulateStatus(); });
        EXPECT_THAT(RunAndRead(method), Contains(HasSubstr("The device reports a simulated status")));
        positioner.LosePower();
        clock.Sleep(std::chrono::minutes(1));
    }
}

TEST_F(MethodOutcomesTests, RestartEndsATestThatASimulatedStatusHides)
{
    SimulateStatus();
    positioner.Execute(137, std::array<std::uint8_t, 3>{1, 2, 6});
    EXPECT_THAT(RunAndRead(u"device_master_reset"), Contains("The device has been restarted."));
    EXPECT_TRUE(positioner.IsInService());
    EXPECT_THAT(RunAndRead(u"device_self_test"), Contains("The self-test found no fault."));
}

// Only a restart brings back a device that hangs.
TEST_F(MethodOutcomesTests, RestartReachesADeviceThatDoesNotTellItsStatus)
{
    constexpr std::int32_t readStatus = 48;
    constexpr std::int32_t leaveTestMode = 137;
    const std::function<void()> faults[] = {
        [&] { positioner.RefuseCommand(readStatus, 6, 1'000); },
        [&] { positioner.RefuseCommand(readStatus, 8, 1'000); },
        [&] { positioner.RefuseCommand(readStatus, 32, 1'000); },
        [&] { line.unansweredCommand = readStatus; },
        [&] { line.unansweredCommand = leaveTestMode; },
    };
    for (const auto& hang : faults) {
        hang();
        line.TakeCommands();
        RunAndRead(u"device_master_reset");
        EXPECT_THAT(line.TakeCommands(), Contains(42)) << "fault " << &hang - faults;
    }
}

// The valve can be far from the start of the test.
TEST_F(MethodOutcomesTests, TellBeforeAPartialStrokeHowFarTheValveMoves)
{
    EXPECT_THAT(
        RunAndRead(u"fPstNormalTest"),
        Contains(testing::MatchesRegex("The valve is at [45][0-9] %\\. The test moves it to 100 %, then to 90 % "
                                       "and back\\..*")));
}

// The power fails for a moment while nobody asks the device. The channel hears of the restart when it connects again.
TEST_F(MethodOutcomesTests, ACalibrationIsInDoubtAfterTheConnectionWasLost)
{
    ASSERT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected());
    After(160, 1, [&] {
        user.onPage = [&, pages = 0]() mutable {
            if (++pages != 8)
                return;
            positioner.LosePower();
            positioner.Execute(0, {});
            line.Disconnect();
        };
    });
    const std::vector<std::string> words = RunAndRead(u"fAuto2");
    EXPECT_THAT(words, Contains(HasSubstr("its former calibration is still in force")));
    EXPECT_THAT(words.back(), HasSubstr("Leave the loop in manual"));
}

// He closes the window right after he has agreed. It has told him that only what the device has already begun goes on.
TEST_F(MethodOutcomesTests, BeginNothingAfterTheWindowWasClosed)
{
    const struct
    {
        std::u16string_view method;
        std::ptrdiff_t questions;
        std::int32_t command;
    } cases[] = {
        {u"fAuto1", 3, 160},
        {u"fFactoryDefault", 3, restoreFactorySettings},
        {u"device_master_reset", 3, 42},
        {u"device_self_test", 3, 41},
        {u"fSpCalib4mA", 1, 40},
        {u"SimulationEnable", 1, 526},
        {u"fSet_ne107_config", 2, 524},
        {u"fResetPstFailAlarm", 2, 190},
        {u"device_master_reset", 3, 137},
    };
    for (const auto& [method, questions, command] : cases) {
        SCOPED_TRACE(ToUtf8(method));
        if (command == 137) // Somebody else tests the valve with a handheld.
            positioner.ExecuteForHandheld(command, std::array<std::uint8_t, 3>{1, 2, 6});
        std::vector<std::int32_t> commands;
        bool isClosed = false;
        const auto closeOnceAgreed = [&, questions = questions] {
            std::ranges::copy(line.TakeCommands(), std::back_inserter(commands));
            const auto answered =
                std::ranges::count_if(user.pages, [](const auto& page) { return !page.ends_with("..."); });
            if (answered == questions && !std::exchange(isClosed, true))
                model.GetOperations().CancelMethod();
        };
        user.pages.clear();
        line.onExchange = user.onPage = closeOnceAgreed;
        Run(method);
        closeOnceAgreed();
        EXPECT_TRUE(isClosed);
        EXPECT_THAT(commands, testing::Not(Contains(command)));
        line.onExchange = user.onPage = [] {};
        clock.Sleep(std::chrono::minutes(3));
    }
}

// He closes the window while a former failure would be reset.
TEST_F(MethodOutcomesTests, NoCalibrationBeginsAfterTheWindowWasClosed)
{
    After(48, 3, [&] { model.GetOperations().CancelMethod(); });
    Run(u"fAuto1");
    EXPECT_THAT(line.TakeCommands(), testing::Not(Contains(160)));
}

// Here, the reset erases the only sign that the valve is blocked.
TEST_F(MethodOutcomesTests, AFormerFailureIsNotForgottenWhenTheWindowIsClosed)
{
    positioner.GetFaults().upperStop = 60;
    RunAndRead(u"fAuto1");
    After(48, 3, [&] { model.GetOperations().CancelMethod(); });
    Run(u"fAuto1");
    clock.Sleep(std::chrono::minutes(3));
    EXPECT_THAT(RunAndRead(u"device_self_test").back(), HasSubstr("Leave the loop in manual"));
}
