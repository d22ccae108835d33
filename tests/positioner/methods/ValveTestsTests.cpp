#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/DeviceRestorer.h"
#include "device_model/ui/ParameterState.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/StepSequences.h"
#include "tests/support/DeviceCommands.h"
#include "tests/support/MethodFixture.h"

#include <array>
#include <functional>
#include <gmock/gmock.h>
#include <limits>

namespace {

using namespace ParameterIds;
using testing::ElementsAre;
using testing::StartsWith;

void AtSample(std::size_t count, ResponseWindow& window, const std::function<void()>& act)
{
    window.onCall = [=, &window] {
        if (window.targets.size() == count)
            act();
    };
}

using ValveTestsTests = MethodFixture;

} // namespace

TEST_F(ValveTestsTests, MoveTheValveAndLeaveItAsItWas)
{
    const struct
    {
        const char16_t* method;
        std::size_t samples;
        double lowest;
        double highest;
        std::string duration;
    } cases[] = {
        {u"fFullStrokeTime", 300, 0, 100, "   33 sec"},    {u"fNormalStep", 900, 0, 100, "   93 sec"},
        {u"fLargeStep", 1'500, 0, 70, "  153 sec"},        {u"fSmallStep", 2'500, 40, 60, "  253 sec"},
        {u"fValveTraceTest", 2'610, 0, 100, "  264 sec."},
    };
    for (const auto& [method, samples, lowest, highest, duration] : cases) {
        SCOPED_TRACE(ToUtf8(method));
        ResponseWindow window;
        EXPECT_EQ(RunTest(method, window), "");
        EXPECT_THAT(window.messages, ElementsAre(testing::_, "INFO - This test takes at least " + duration));
        EXPECT_EQ(window.targets.size(), samples);
        EXPECT_NEAR(window.length, static_cast<double>(samples) / 10, 0.1);
        EXPECT_NEAR(std::ranges::min(window.positions), lowest, 0.3);
        EXPECT_NEAR(std::ranges::max(window.positions), highest, 0.3);
        EXPECT_TRUE(positioner.IsInService());
    }
}

/// The window reads the result again when it gets the axes.
TEST_F(ValveTestsTests, ForgetTheFormerResultBeforeTheyDraw)
{
    const CPrimitiveParameter& result = GetOnlineValues().GetPrimitiveParameter(lvViewPstResultCode);
    EXPECT_FALSE(IsValueKnown(result));
    for (int i = 0; i < 2; ++i) {
        ResponseWindow window;
        bool isFormerShown = true;
        window.onCall = [&] {
            if (window.length == 0)
                isFormerShown = IsValueKnown(result);
        };
        RunTest(u"fPstNormalTest", window);
        EXPECT_FALSE(isFormerShown);
        EXPECT_TRUE(IsValueKnown(result));
    }
}

TEST_F(ValveTestsTests, TellHowAPartialStrokeEnded)
{
    constexpr std::uint8_t writeProtected = 7;
    const std::string confirm = "##fPstExcu_1";
    const std::string duration = "INFO - This test takes at least    31 sec";
    const struct
    {
        const char* name;
        std::function<void()> prepare;
        std::vector<std::string> messages;
        int result;
    } cases[] = {
        {"healthy", [] {}, {confirm, duration}, 1},
        {"friction", [&] { positioner.GetFaults() = {.stiction = 6, .friction = 3}; }, {confirm, duration}, 3},
        {"stop", [&] { positioner.GetFaults().upperStop = 95; }, {confirm, duration, "##fPstExcu_8"}, 2},
        {"no air", [&] { positioner.GetFaults().hasAir = false; }, {confirm, duration, "##fPstExcu_8"}, 6},
        {"target never reached",
         [&] { positioner.GetFaults().targetError = 3; },
         {confirm, duration, "##fPstExcu_6"},
         4},
        {"failed at once", [&] { positioner.GetFaults().refusesTests = true; }, {confirm, duration, "##fPstExcu_4"}, 0},
        {"refused", [&] { positioner.RefuseCommand(137, writeProtected); }, {confirm, duration, "##fPstExcu_4"}, 0},
        {"no settings", [&] { positioner.RefuseCommand(187, writeProtected); }, {"##fPstExcu_2"}, 0},
        {"calibrating",
         [&] { positioner.GetMemory().SetBits(device_specific_status_0, 0x02, true); },
         {confirm, "The device is busy"},
         0},
        {"short stroke", [&] { positioner.GetMemory().SetValue(vDevDiagParm3E, 94); }, {"##fPstExcu_3"}, 0},
        {"a position that doesn't exist",
         [&] { positioner.GetMemory().SetValue(vDevDiagParm3E, 800); },
         {"##fPstExcu_2"},
         0},
    };
    for (const auto& [name, prepare, messages, result] : cases) {
        SCOPED_TRACE(name);
        GetOnlineValue(lvViewPstResultCode).SetNumber(0);
        positioner.GetFaults() = {};
        prepare();
        ResponseWindow window;
        AtSample(2'000, window, ResponseWindow::Close); // The time limits allow for less.
        EXPECT_EQ(RunTest(u"fPstNormalTest", window), "");
        EXPECT_EQ(window.messages, messages);
        EXPECT_EQ(GetOnlineValue(lvViewPstResultCode).GetDouble(), result);
        EXPECT_TRUE(positioner.IsInService());
    }
}

// The window, the report and the saved file would show a curve without a word about its end.
TEST_F(ValveTestsTests, TellTheResultOfAPartialStrokeThatSomethingDisturbs)
{
    constexpr std::uint8_t busy = 32;
    const struct
    {
        const char* name;
        std::function<void()> disturb;
        std::string lastMessage;
        std::string error;
        int result;
    } cases[] = {
        {"lost answer", [&] { line.LoseAnswers(0, 1); }, "##fStepTest_14", "", 4},
        {"malfunction", [&] { positioner.GetFaults().hasMalfunction = true; }, "INFO", "##METHOD_ENDED_BY_STATUS", 4},
        {"no answer to the first question", [&] { positioner.RefuseCommand(145, busy, 13); }, "INFO", "", 1},
    };
    for (const auto& [name, disturb, lastMessage, error, result] : cases) {
        SCOPED_TRACE(name);
        positioner.GetFaults() = {};
        ResponseWindow window;
        AtSample(50, window, disturb);
        EXPECT_EQ(RunTest(u"fPstNormalTest", window), error);
        EXPECT_THAT(window.messages.back(), StartsWith(lastMessage));
        EXPECT_EQ(GetOnlineValue(lvViewPstResultCode).GetDouble(), result);
        EXPECT_TRUE(positioner.IsInService());
    }
}

TEST_F(ValveTestsTests, TellTheResultOfAPartialStrokeAlthoughTheDeviceStaysLocked)
{
    for (const auto& [upperStop, result] : {std::pair(100, 1), std::pair(95, 2)}) {
        SCOPED_TRACE(upperStop);
        positioner.GetFaults().upperStop = upperStop;
        ResponseWindow window;
        AtSample(50, window, [&] { positioner.RefuseCommand(DeviceCommands::writeLock, 16, 100); });
        RunTest(u"fPstNormalTest", window);
        EXPECT_THAT(instance.TakeEvents("error"), ElementsAre(testing::HasSubstr("VALVE_TEST_NOT_ENDED")));
        EXPECT_TRUE(IsValueKnown(GetOnlineValues().GetPrimitiveParameter(lvViewPstResultCode)));
        EXPECT_EQ(GetOnlineValue(lvViewPstResultCode).GetDouble(), result);

        positioner.RefuseCommand(DeviceCommands::writeLock, 0, 0);
        model.GetMethodEnvironment().restorer.Continue();
    }
}

// The simulated device has its own rates for this test, so it doesn't show what another one would do.
TEST_F(ValveTestsTests, NeverSendASlowRampAsAStep)
{
    constexpr std::int32_t riseRate = vDevDiagParm3E + 4;
    DeviceMemory& device = positioner.GetMemory();
    device.SetValue(riseRate, 0.5);
    ResponseWindow window;
    RunTest(u"fPstNormalTest", window);
    EXPECT_GT(device.GetValue(lvTestModeRampUp), 0);
}

// The device has refused to tell the time of the former test.
TEST_F(ValveTestsTests, NeverShowTheFormerResultOfAPartialStroke)
{
    constexpr std::uint8_t busy = 32;
    positioner.RefuseCommand(145, busy, 12);
    ResponseWindow window;
    AtSample(50, window, [&] { positioner.LosePower(); });
    RunTest(u"fPstNormalTest", window);
    EXPECT_FALSE(IsValueKnown(GetOnlineValues().GetPrimitiveParameter(lvViewPstResultCode)));
}

// The device says that there is no record, as before its first test. Afterwards, the record may only be late.
TEST_F(ValveTestsTests, TakeNoMissingRecordForTheResultOfAPartialStroke)
{
    constexpr std::uint8_t invalidSelection = 2;
    for (const auto& [sample, upperStop, result] : {std::tuple(0, 95, 2), std::tuple(50, 100, 1)}) {
        for (const int refusals : {2, 100}) {
            SCOPED_TRACE(std::to_string(refusals) + " refusals from sample " + std::to_string(sample));
            GetOnlineValue(lvViewPstResultCode).SetNumber(0);
            positioner.GetFaults().upperStop = upperStop;
            positioner.RefuseCommand(145, 0, 0);
            ResponseWindow window;
            AtSample(sample, window, [&] { positioner.RefuseCommand(145, invalidSelection, refusals); });
            RunTest(u"fPstNormalTest", window);
            EXPECT_EQ(GetOnlineValue(lvViewPstResultCode).GetDouble(), refusals == 2 ? result : 0);
        }
    }
}

// The device would hold the valve for minutes, or for good.
TEST_F(ValveTestsTests, EndInTimeAlthoughTheReportedTargetIsSlightlyOff)
{
    for (const double error : {0.3, -0.3}) {
        positioner.GetFaults().targetError = error;
        ResponseWindow window;
        AtSample(500, window, ResponseWindow::Close); // A healthy device needs 310.
        EXPECT_EQ(RunTest(u"fPstNormalTest", window), "");
        EXPECT_EQ(GetOnlineValue(lvViewPstResultCode).GetDouble(), 1);
    }
}

TEST_F(ValveTestsTests, EndInTimeAlthoughTheReportedTargetWavers)
{
    positioner.GetMemory().SetValue(vDevDiagParm3D, 50); // The device doesn't mind that the valve sticks.
    positioner.GetFaults().upperStop = 95;
    ResponseWindow window;
    window.onCall = [&] {
        positioner.GetFaults().targetError = window.targets.size() / 10 % 2 == 0 ? 0.1 : 0.3;
        if (window.targets.size() == 2'000)
            ResponseWindow::Close();
    };
    EXPECT_EQ(RunTest(u"fPstNormalTest", window), "");
}

// It may read the rates as tenths.
TEST_F(ValveTestsTests, WaitForADeviceThatRampsMoreSlowly)
{
    constexpr std::int32_t timeLimit = vDevDiagParm3E + 3;
    DeviceMemory& device = positioner.GetMemory();
    device.SetValue(timeLimit, 10);
    After(187, 1, [&] {
        device.SetValue(timeLimit, 1'000);
        for (const std::int32_t rate : {timeLimit + 1, timeLimit + 2})
            device.SetValue(rate, 0.1 * device.GetValue(rate));
    });
    ResponseWindow window;
    EXPECT_EQ(RunTest(u"fPstNormalTest", window), "");
    EXPECT_EQ(GetOnlineValue(lvViewPstResultCode).GetDouble(), 1);
    const auto jump = std::ranges::adjacent_find(
        window.targets, [](double first, double second) { return std::abs(first - second) > 0.15; });
    EXPECT_EQ(jump, window.targets.end()) << "at sample " << jump - window.targets.begin();
}

// A jump in the curve would look like a valve that sticks.
TEST_F(ValveTestsTests, DrawRampsToTheirEnds)
{
    ResponseWindow window;
    EXPECT_EQ(RunTest(u"fPstNormalTest", window), "");
    const auto& positions = window.positions;
    const auto start = std::ranges::find_if(positions, [](double position) { return position > 99; });
    const auto jump = std::adjacent_find(start, positions.end(), [](double first, double second) {
        constexpr double mostInASample = 0.4; // The ramps rise and fall by 2 % in a second.
        return std::abs(first - second) > mostInASample;
    });
    EXPECT_EQ(jump, positions.end()) << "at sample " << jump - positions.begin();
}

TEST_F(ValveTestsTests, EndWellWhateverEndsThem)
{
    constexpr std::uint8_t busy = 32;
    const struct
    {
        const char* name;
        const char16_t* method;
        std::function<void(ResponseWindow&)> prepare;
        std::string lastMessage;
        std::string error;
    } cases[] = {
        {"the user doesn't want it", u"fNormalStep", [](auto& window) { window.isConfirmed = false; }, "##fStepTest_1",
         "Cancelled"},
        {"the window closes", u"fNormalStep", [](auto& window) { AtSample(50, window, ResponseWindow::Close); }, "INFO",
         "Closed"},
        {"the method is cancelled", u"fValveTraceTest",
         [&](auto& window) { AtSample(50, window, [&] { model.GetOperations().CancelMethod(); }); }, "INFO",
         "BuiltIn canceled!"},
        {"the instance closes", u"fPstBaseLine",
         [&](auto& window) { AtSample(50, window, [&] { model.GetOperations().CloseMethod(); }); }, "INFO",
         "BuiltIn canceled!"},
        {"no such start", u"fLargeStep", [&](auto&) { GetOnlineValue(lvLargeStepStartPoint).SetNumber(2); },
         "##fStepTest_2", ""},
        {"a hold time that is no time", u"fNormalStep", [&](auto&) { GetOnlineValue(lvTestModeHoldTime).SetFloat(-5); },
         "##VALVE_TEST_WRONG_SETTING", ""},
        {"a position that is no number", u"fValveTraceTest",
         [&](auto&) { GetOnlineValue(lvTestModeEndPoint).SetFloat(std::numeric_limits<float>::quiet_NaN()); },
         "##VALVE_TEST_WRONG_SETTING", ""},
        {"speed is not available", u"fValveTraceTest", [&](auto&) { GetOnlineValue(lvTraceScanTime).SetNumber(7); },
         "##fValveTraceTest_2", ""},
        {"a step is refused", u"fNormalStep",
         [&](auto& window) { AtSample(150, window, [&] { positioner.RefuseCommand(140, busy, 13); }); },
         "##fStepTest_13", ""},
        {"the trace is refused", u"fValveTraceTest", [&](auto&) { positioner.RefuseCommand(139, 7); },
         "##fValveTraceTest_3", ""},
        {"malfunction", u"fNormalStep",
         [&](auto& window) { AtSample(150, window, [&] { positioner.GetFaults().hasMalfunction = true; }); }, "INFO",
         "METHOD_ENDED_BY_STATUS"},
    };
    for (const auto& [name, method, prepare, lastMessage, error] : cases) {
        SCOPED_TRACE(name);
        positioner.GetFaults() = {};
        GetOnlineValue(lvTraceScanTime).SetNumber(3);
        GetOnlineValue(lvTestModeHoldTime).SetFloat(10);
        GetOnlineValue(lvTestModeEndPoint).SetFloat(100);
        ResponseWindow window;
        prepare(window);
        EXPECT_THAT(RunTest(method, window), testing::HasSubstr(error));
        EXPECT_THAT(window.messages.back(), StartsWith(lastMessage));
        EXPECT_TRUE(positioner.IsInService());
    }
}

TEST_F(ValveTestsTests, TraceTheValveWithoutAWindow)
{
    Run(u"fValveTraceTest");
    EXPECT_GT(std::ranges::count(line.TakeCommands(), 141), 200);
    EXPECT_EQ(user.pages.size(), 1U) << "only the start screen";

    positioner.RefuseCommand(137, 7);
    Run(u"fValveTraceTest");
    EXPECT_EQ(user.pages.back(), "##fValveTraceTest_3");
    EXPECT_TRUE(positioner.IsInService());
}

TEST_F(ValveTestsTests, UnlockADeviceThatStaysInItsTestMode)
{
    constexpr std::uint8_t busy = 32;
    for (const auto* method : {u"fNormalStep", u"fPstNormalTest"}) {
        ResponseWindow window;
        AtSample(50, window, [&] { positioner.RefuseCommand(137, busy, 100); });
        RunTest(method, window);
        EXPECT_EQ(positioner.GetMemory().GetNumber(lock_device_status_code), 0);
        EXPECT_THAT(instance.TakeEvents("error"), testing::Not(testing::IsEmpty()));

        positioner.RefuseCommand(137, 0, 0);
        positioner.LosePower();
        clock.Sleep(std::chrono::minutes(1));
    }
}

// The valve would stay at some position, locked, and whoever tries to help would hear that the device is busy.
TEST_F(ValveTestsTests, EndWhenTheLineIsBack)
{
    IIdentificationService& identification = model.GetIdentificationService();
    CDeviceRestorer& restorer = model.GetMethodEnvironment().restorer;
    SimulatedPositioner other;
    other.GetMemory().SetNumber(device_id, 0x112233);
    const auto plugInto = [&](SimulatedPositioner& device) {
        line.PlugInto(device);
        line.TakeCommands();
        EXPECT_TRUE(identification.IsExpectedDeviceTypeConnected());
        restorer.Continue();
    };
    for (const auto* method : {u"fPstNormalTest", u"fNormalStep", u"fValveTraceTest"}) {
        SCOPED_TRACE(ToUtf8(method));
        plugInto(positioner);
        EXPECT_TRUE(positioner.IsInService());
        ResponseWindow window;
        AtSample(50, window, [&] {
            line.LoseAnswers(0, 1'000);
            line.TakeCommands();
        });
        EXPECT_EQ(RunTest(method, window), "");
        EXPECT_LT(line.TakeCommands().size(), 8U);
        EXPECT_THAT(instance.TakeEvents("error"), ElementsAre("error ##VALVE_TEST_NOT_ENDED"));
        EXPECT_THAT(window.messages.back(), StartsWith("INFO")) << "he reads one message";
        EXPECT_FALSE(positioner.IsInService());

        plugInto(other);
        EXPECT_THAT(line.TakeCommands(), ElementsAre(0, 0));
        ResponseWindow otherWindow;
        EXPECT_EQ(RunTest(method, otherWindow), "");
        EXPECT_TRUE(other.IsInService());
        EXPECT_THAT(instance.TakeEvents("error"), testing::IsEmpty());
    }
    plugInto(positioner);
    EXPECT_TRUE(positioner.IsInService());
    EXPECT_FALSE(restorer.IsAnythingLeft());
}

TEST_F(ValveTestsTests, KeepTheLockOfTheUser)
{
    for (const std::uint8_t code : {1, 2, 3}) {
        const std::uint8_t data[] = {code};
        positioner.Execute(71, data);
        const double status = positioner.GetMemory().GetNumber(lock_device_status_code);
        ResponseWindow window;
        // A lock for everybody would also keep out the second try to leave the test mode.
        AtSample(50, window, [&] { positioner.RefuseCommand(137, 6, 1); });
        EXPECT_EQ(RunTest(u"fFullStrokeTime", window), "");
        EXPECT_EQ(window.targets.size(), 300U);
        EXPECT_EQ(positioner.GetMemory().GetNumber(lock_device_status_code), status);
        EXPECT_FALSE(model.GetMethodEnvironment().restorer.IsAnythingLeft());
    }
}

// His lock says nothing about our test.
TEST_F(ValveTestsTests, EndAlthoughTheUserHasUnlockedTheDevice)
{
    const auto lock = [&](std::uint8_t code) { positioner.Execute(71, std::array<std::uint8_t, 1>{code}); };
    lock(1);
    ResponseWindow window;
    AtSample(50, window, [&] { positioner.RefuseCommand(137, 6, 100); });
    RunTest(u"fNormalStep", window);
    lock(0);
    positioner.RefuseCommand(137, 0, 0);
    model.GetMethodEnvironment().restorer.Continue();
    EXPECT_TRUE(positioner.IsInService());
}

// The device can't leave its test mode, so the driver has unlocked it. Then the missing lock is no sign of a restart.
TEST_F(ValveTestsTests, EndAfterALostAnswerAlthoughTheDeviceIsUnlocked)
{
    constexpr std::uint8_t busy = 32;
    for (const bool isUnlockLost : {false, true}) {
        SCOPED_TRACE(isUnlockLost);
        ResponseWindow window;
        AtSample(50, window, [&] {
            positioner.RefuseCommand(137, busy, 1'000);
            line.onExchange = [&, isLost = !isUnlockLost]() mutable {
                if (isLost || std::ranges::count(line.TakeCommands(), 137) == 0)
                    return;
                isLost = true;
                line.LoseAnswers(0);
            };
        });
        RunTest(u"fNormalStep", window);
        line.onExchange = [] {};
        EXPECT_EQ(positioner.GetMemory().GetNumber(lock_device_status_code), 0);
        line.LoseAnswers(0);
        model.GetMethodEnvironment().restorer.Continue();
        positioner.RefuseCommand(137, 0, 0);
        model.GetMethodEnvironment().restorer.Continue();
        EXPECT_TRUE(positioner.IsInService());
    }
}

TEST(StepSequencesTests, GrowAwayFromTheStart)
{
    EXPECT_THAT(GetSetPoints(StepTest::LargeSteps, 100),
                ElementsAre(100, 200, 100, 300, 100, 400, 100, 500, 100, 600, 100, 700, 100, 800, 100));
    EXPECT_THAT(GetSetPoints(StepTest::SmallSteps, 500),
                ElementsAre(500, 505, 500, 495, 500, 510, 500, 490, 500, 520, 500, 480, 500, 540, 500, 460, 500, 580,
                            500, 420, 500, 600, 500, 400, 500));
}

// Once he has closed the window, no set point may reach the device.
TEST_F(ValveTestsTests, MoveNothingAfterTheWindowWasClosed)
{
    for (const char16_t* const method :
         {u"fFullStrokeTime", u"fNormalStep", u"fLargeStep", u"fSmallStep", u"fValveTraceTest", u"fPstNormalTest"}) {
        for (const std::int32_t command : {190, 76, 71, 137}) {
            SCOPED_TRACE(testing::Message() << ToUtf8(method) << " after " << command);
            ResponseWindow window;
            bool isClosed = false;
            int setPoints = 0;
            line.TakeCommands();
            line.onExchange = [&] {
                for (const std::int32_t sent : line.TakeCommands()) {
                    setPoints += isClosed && sent == 140 ? 1 : 0;
                    isClosed |= sent == command;
                }
            };
            window.onCall = [&] {
                if (isClosed)
                    ResponseWindow::Close();
            };
            RunTest(method, window);
            line.onExchange();
            line.onExchange = [] {};
            EXPECT_EQ(setPoints, 0);
            EXPECT_TRUE(positioner.IsInService());
        }
    }
}
