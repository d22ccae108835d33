#include "device_model/methods/DeviceRestorer.h"
#include "positioner/ParameterIds.h"
#include "tests/support/DeviceCommands.h"
#include "tests/support/MethodFixture.h"

#include <array>
#include <functional>
#include <gmock/gmock.h>
#include <vector>

namespace {

using namespace DeviceCommands;
using namespace ParameterIds;
using namespace std::chrono_literals;
using testing::Contains;

const std::vector<std::uint8_t> seventeenMilliamperes = {0x41, 0x88, 0, 0};

/// Somebody with a handheld works on the same valve.
class HandheldTests : public MethodFixture
{
protected:
    HandheldTests() { EXPECT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected()); }

    /// Returns whether the device obeys him.
    bool Command(std::uint8_t command, const std::vector<std::uint8_t>& data)
    {
        return positioner.ExecuteForHandheld(command, data).responseCode == 0;
    }

    void RestartDevice()
    {
        positioner.LosePower();
        clock.Sleep(10s);
    }

    void RunTest(std::u16string_view name)
    {
        ResponseWindow window;
        MethodFixture::RunTest(name, window);
    }

    CDeviceRestorer& restorer = model.GetMethodEnvironment().restorer;
};

} // namespace

TEST_F(HandheldTests, KeepsTheCurrentThatHeHasFixed)
{
    for (const bool isLocked : {true, false}) {
        EXPECT_TRUE(Command(writeLock, {isLocked}));
        EXPECT_TRUE(Command(fixCurrent, seventeenMilliamperes));
        line.TakeCommands();
        Run(u"fSpCalib4mA");
        EXPECT_EQ(user.pages.back(), "##loop_must_stay_in_manual");
        EXPECT_TRUE(Command(writeLock, {0}));
        restorer.Continue();
        EXPECT_FALSE(restorer.IsAnythingLeft());
        EXPECT_EQ(positioner.GetMemory().GetNumber(loopCurrent), 17);
    }
}

TEST_F(HandheldTests, CantChangeTheCurrentWhileTheDeviceMeasuresIt)
{
    bool hasObeyed = true;
    After(fixCurrent, 1, [&] { hasObeyed = Command(fixCurrent, seventeenMilliamperes); });
    Run(u"fSpCalib4mA");
    EXPECT_FALSE(hasObeyed);
    EXPECT_EQ(user.pages.back(), "##fSpCalibration_6");
    EXPECT_TRUE(positioner.IsInService());
}

TEST_F(HandheldTests, CantKeepTheValveInOurTest)
{
    for (const auto* method : {u"fPstNormalTest", u"fNormalStep", u"fValveTraceTest"}) {
        line.onExchange = [this, hasBegun = false]() mutable {
            hasBegun |= std::ranges::count(line.TakeCommands(), moveValve) != 0;
            if (hasBegun)
                Command(writeLock, {1});
        };
        RunTest(method);
        line.onExchange = [] {};
        EXPECT_TRUE(positioner.IsInService()) << ToUtf8(method);
        EXPECT_FALSE(restorer.IsAnythingLeft());
        Command(writeLock, {0});
    }
}

// The restart has ended our test, and nobody may end his.
TEST_F(HandheldTests, GoesOnWithHisTestAfterARestart)
{
    for (const std::uint8_t command : {switchTestMode, readSamples}) {
        After(command, 1, [this] {
            RestartDevice();
            EXPECT_TRUE(Command(writeLock, {1}) && Command(switchTestMode, {1, 2, 6}));
        });
        RunTest(u"fNormalStep");
        EXPECT_FALSE(restorer.IsAnythingLeft());
        EXPECT_FALSE(positioner.IsInService()) << "his test has ended";
        RestartDevice();
    }

    After(readSamples, 5, [this] { line.LoseAnswers(0, 100); });
    RunTest(u"fNormalStep");
    EXPECT_TRUE(restorer.IsAnythingLeft());
    RestartDevice();
    EXPECT_TRUE(Command(switchTestMode, {1, 2, 6}));
    line.LoseAnswers(0, 0);
    restorer.Continue();
    EXPECT_FALSE(restorer.IsAnythingLeft());
    EXPECT_FALSE(positioner.IsInService()) << "his test has ended";
}

// The channel looks for the device first, so we never hear of the restart.
TEST_F(HandheldTests, GoesOnWithHisTestWhereverWeHaveLostTheLine)
{
    const struct
    {
        const char* name;
        bool hasUserLocked;
        bool doesHeLock;
    } cases[] = {{"no lock", false, false}, {"lock of the user", true, false}, {"his lock", false, true}};
    GetOnlineValue(lvTestModeHoldTime).SetFloat(2);
    RunTest(u"fNormalStep");
    const std::size_t exchanges = line.TakeCommands().size();
    for (const auto& [name, hasUserLocked, doesHeLock] : cases) {
        for (std::size_t place = 0; place < exchanges; ++place) {
            SCOPED_TRACE(name + (" at " + std::to_string(place)));
            positioner.Execute(writeLock, std::array<std::uint8_t, 1>{hasUserLocked});
            line.LoseAnswers(place, 1'000);
            RunTest(u"fNormalStep");
            RestartDevice();
            line.LoseAnswers(0, 0);
            positioner.Execute(0, {});
            EXPECT_TRUE(Command(writeLock, {doesHeLock}) && Command(switchTestMode, {1, 2, 6}));
            restorer.Continue();
            EXPECT_TRUE(Command(writeLock, {0}));
            restorer.Continue();
            EXPECT_FALSE(restorer.IsAnythingLeft());
            EXPECT_FALSE(positioner.IsInService()) << "his test has ended";
            RestartDevice();
        }
    }
}

// Such a command counts, although the device reports the restart only in its answer.
TEST_F(HandheldTests, FindsNoStateOfOursThatFollowedARestart)
{
    After(writeLock, 1, [this] { RestartDevice(); });
    Run(u"fSpCalib4mA");
    EXPECT_TRUE(positioner.IsInService());
    for (const std::uint8_t command : {readLock, writeLock}) {
        After(command, 1, [this] { RestartDevice(); });
        RunTest(u"fNormalStep");
        EXPECT_TRUE(positioner.IsInService());
    }
}

// The line has sent the command twice, as the first answer was lost. The device was busy only the second time.
TEST_F(HandheldTests, FindsNoStateOfOursThatABusyDeviceHasReached)
{
    constexpr std::uint8_t busy = 32;
    const std::pair<std::uint8_t, std::vector<std::uint8_t>> commands[] = {{writeLock, {1}},
                                                                           {fixCurrent, {0x40, 0x80, 0, 0}}};
    for (const auto& [command, data] : commands) {
        After(command == writeLock ? readLock : writeLock, 1, [&] {
            EXPECT_EQ(positioner.Execute(command, data).responseCode, 0);
            positioner.RefuseCommand(command, busy, 12);
        });
        Run(u"fSpCalib4mA");
        EXPECT_TRUE(positioner.IsInService()) << int{command};
    }
}

TEST_F(HandheldTests, DoesntLeaveHisLockToUs)
{
    EXPECT_TRUE(Command(writeLock, {1}));
    After(readLock, 1, [this] { EXPECT_TRUE(Command(writeLock, {0})); });
    RunTest(u"fFullStrokeTime");
    EXPECT_EQ(positioner.GetMemory().GetNumber(lock_device_status_code), 0);
}

TEST_F(HandheldTests, EndsOurFixedSetpointWithARestart)
{
    GetOnlineValues().SetParameterRawValue(vSpSimulated, std::array<std::uint8_t, 1>{1});
    Run(u"fSpCalib4mA");
    EXPECT_THAT(user.pages, Contains("##fSpCalibration_3"));
    RestartDevice();
    Run(u"fSpCalib4mA");
    EXPECT_EQ(user.pages.back(), "##fSpCalibration_6");
}

TEST_F(HandheldTests, ReleasesTheLoopOnlyWhenNobodyHoldsTheValve)
{
    const struct
    {
        const char* name;
        std::function<void()> hold;
        std::string page;
    } cases[] = {
        {"nobody", [] {}, "##loop_may_be_returned_to_auto"},
        {"the user has fixed the setpoint",
         [this] { GetOnlineValues().SetParameterRawValue(vSpSimulated, std::array<std::uint8_t, 1>{1}); },
         "##loop_must_stay_in_manual"},
        {"he fixes the current at the last moment",
         [this] { After(0, 1, [this] { EXPECT_TRUE(Command(fixCurrent, seventeenMilliamperes)); }); },
         "##loop_must_stay_in_manual"},
        {"he has started a calibration", [this] { EXPECT_TRUE(Command(160, {0})); }, "##loop_must_stay_in_manual"},
        {"somebody operates the device itself",
         [this] { positioner.GetMemory().SetNumber(device_specific_status_0, 1); }, "##loop_must_stay_in_manual"},
        {"the device has no calibration",
         [this] {
             positioner.GetMemory().SetNumber(device_specific_status_0, 0);
             positioner.GetMemory().SetBits(device_specific_status_3, 0x10, true);
         },
         "##loop_must_stay_in_manual"},
        {"its last calibration has failed",
         [this] { positioner.GetMemory().SetNumber(device_specific_status_3, 0x20); }, "##loop_must_stay_in_manual"},
        {"the valve is outside the range of its sensor",
         [this] {
             positioner.GetMemory().SetNumber(device_specific_status_3, 0);
             positioner.GetMemory().SetBits(device_specific_status_0, 0x10, true);
         },
         "##loop_must_stay_in_manual"},
        {"the device can't measure the position",
         [this] {
             positioner.GetMemory().SetNumber(device_specific_status_0, 0);
             positioner.GetFaults().hasSensorDefect = true;
         },
         "##loop_must_stay_in_manual"},
        {"the valve has no air",
         [this] {
             positioner.GetFaults() = {.hasAir = false};
             clock.Sleep(std::chrono::minutes(1)); // The device waits before it reports this.
         },
         "##loop_must_stay_in_manual"},
    };
    for (const auto& [name, hold, page] : cases) {
        SCOPED_TRACE(name);
        RestartDevice();
        Run(u"return_to_normal"); // The driver learns of the restart.
        line.TakeCommands();
        hold();
        Run(u"return_to_normal");
        EXPECT_EQ(user.pages.back(), page);
        EXPECT_LE(line.TakeCommands().size(), 2U) << "the identity and the status";
    }
}

// The channel connects again, and hears of the restart instead of us.
TEST_F(HandheldTests, EndsOurTestWhenARestartWasLostWithAStatus)
{
    After(readSamples, 5, [this] { // The next request is for the status.
        positioner.LosePower();
        line.LoseAnswers(0);
    });
    RunTest(u"fNormalStep");
    EXPECT_TRUE(line.HasLostAnswers());
    EXPECT_THAT(line.TakeCommands(), testing::Not(testing::AnyOf(Contains(moveValve), Contains(readSamples))));
}

// The power fails for a moment right after our lock, and the answer to the next step is lost.
TEST_F(HandheldTests, LeavesNoStateBehindThatFollowedAnUnseenRestart)
{
    const std::function<void()> restart = [this] {
        RestartDevice();
        line.LoseAnswers(0);
    };
    After(writeLock, 1, restart);
    Run(u"fSpCalib4mA");
    EXPECT_TRUE(line.HasLostAnswers());
    EXPECT_TRUE(positioner.IsInService());

    After(writeLock, 1, [&] { After(readStatus, 1, restart); });
    RunTest(u"fNormalStep");
    EXPECT_TRUE(line.HasLostAnswers());
    EXPECT_TRUE(positioner.IsInService());
}

// A restart ends our fixed current. He fixes his own before we measure.
TEST_F(HandheldTests, DoesntCallHisCurrentOurs)
{
    After(fixCurrent, 1, [this] {
        RestartDevice();
        EXPECT_TRUE(Command(fixCurrent, seventeenMilliamperes));
    });
    Run(u"fSpCalib4mA");
    EXPECT_THAT(user.pages, Contains("##fSpCalibration_9"));
}

// He unlocks the device between our question and our test. So no lock tells whether our test still lasts.
TEST_F(HandheldTests, LeavesNoTestBehindThatBeganWithoutALock)
{
    EXPECT_TRUE(Command(writeLock, {1}));
    After(readLock, 1, [this] {
        EXPECT_TRUE(Command(writeLock, {0}));
        After(readSamples, 5, [this] { line.LoseAnswers(0, 1'000); });
    });
    RunTest(u"fNormalStep");
    EXPECT_TRUE(restorer.IsAnythingLeft());
    line.LoseAnswers(0, 0);
    restorer.Continue();
    EXPECT_TRUE(positioner.IsInService());
}
