#include "device_model/methods/DeviceRestorer.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/DeviceLock.h"
#include "tests/support/DeviceCommands.h"
#include "tests/support/MethodFixture.h"

#include <array>
#include <functional>
#include <gmock/gmock.h>

namespace {

using namespace DeviceCommands;
using namespace ParameterIds;
using testing::Contains;

constexpr std::uint8_t busy = 32;
constexpr std::uint8_t begun = 33;

/// Methods lock the device before they put it into other states, and unlock it after these have ended.
class DeviceLockTests : public MethodFixture
{
protected:
    DeviceLockTests() { EXPECT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected()); }

    void LockAsUser(std::uint8_t code) { positioner.Execute(writeLock, std::array{code}); }
    void LockWithHandheld(std::uint8_t code) { positioner.ExecuteForHandheld(writeLock, std::array{code}); }
    double GetLock() { return positioner.GetMemory().GetNumber(lock_device_status_code); }
    [[noreturn]] static void LoseRequest() { throw CBaseException(SourceLocation(u"Line"), ErrorCode::NoResponse); }

    /// Leaves the device in a test, as it refuses to end it.
    void GetStuckInTest()
    {
        ResponseWindow window;
        After(readSamples, 5, [this] { positioner.RefuseCommand(switchTestMode, busy, 1'000); });
        RunTest(u"fNormalStep", window);
        EXPECT_TRUE(restorer.IsAnythingLeft());
    }
    void LoseAnAnswer()
    {
        line.LoseAnswers(0);
        restorer.Continue();
        EXPECT_TRUE(line.HasLostAnswers());
    }

    CDeviceRestorer& restorer = model.GetMethodEnvironment().restorer;
};

} // namespace

TEST_F(DeviceLockTests, EndsOnlyOurLockWhenTheAnswerIsLost)
{
    const struct
    {
        const char* name;
        std::function<void()> lock;
        double lockAfterwards;
        bool isUnlocked;
    } cases[] = {
        {"the device has locked itself", [this] { line.LoseAnswers(0); }, 0, true},
        {"it didn't get the command", [] { LoseRequest(); }, 0, false},
        {"somebody else was faster",
         [this] {
             LockWithHandheld(LockUntilRestart);
             LoseRequest();
         },
         Locked, true},
        {"it answers later",
         [this] {
             LockAsUser(LockUntilRestart);
             positioner.RefuseCommand(writeLock, begun, 12);
         },
         0, true},
    };
    for (const auto& [name, lock, lockAfterwards, isUnlocked] : cases) {
        SCOPED_TRACE(name);
        After(readLock, 1, [&] {
            line.TakeCommands();
            lock();
        });
        Run(u"fSpCalib4mA");
        EXPECT_EQ(GetLock(), lockAfterwards);
        EXPECT_EQ(std::ranges::count(line.TakeCommands(), writeLock) > 0, isUnlocked);
        EXPECT_FALSE(restorer.IsAnythingLeft());
        LockWithHandheld(Unlock);
    }
}

// From then on, the lock says nothing about the test, and nobody may take his next lock away.
TEST_F(DeviceLockTests, BelongsToTheUserOnceHeHasChangedIt)
{
    for (const auto& [hasLockedBefore, isAnswerLost] :
         {std::pair(true, false), {true, true}, {false, false}, {false, true}}) {
        SCOPED_TRACE(testing::Message() << hasLockedBefore << isAnswerLost);
        LockAsUser(hasLockedBefore ? LockUntilRestart : Unlock);
        GetStuckInTest();
        if (!hasLockedBefore)
            user.answers = {{"##device_unlocked", {"0", "1"}}, {"##device_locked", {"1"}}};
        else
            user.answers = {{"##device_locked", {"0"}}, {"##device_unlocked", {"1"}}};
        line.unansweredCommand = isAnswerLost ? writeLock : -1;
        Run(u"lock_unlock_device");
        line.unansweredCommand = -1;
        const double lockOfUser = GetLock();
        EXPECT_EQ(lockOfUser != 0, !hasLockedBefore);

        LoseAnAnswer();
        positioner.RefuseCommand(switchTestMode, 0, 0);
        restorer.Continue();
        EXPECT_FALSE(restorer.IsAnythingLeft());
        EXPECT_EQ(GetLock(), lockOfUser);
        LockAsUser(Unlock);
        EXPECT_TRUE(positioner.IsInService());
    }
}

// Somebody else may have locked the device and begun his own test after a restart.
TEST_F(DeviceLockTests, IsAskedForAgainWhileTheDeviceIsBusy)
{
    ResponseWindow window;
    After(readSamples, 5, [this] { line.LoseAnswers(0, 1'000); });
    RunTest(u"fNormalStep", window);
    positioner.LosePower();
    clock.Sleep(std::chrono::minutes(1));
    positioner.Execute(identify, {}); // The channel hears of the restart.
    positioner.ExecuteForHandheld(switchTestMode, std::array<std::uint8_t, 3>{1, 2, 6});
    line.LoseAnswers(0, 0);
    positioner.RefuseCommand(readLock, busy, 1);
    restorer.Continue();
    EXPECT_TRUE(restorer.IsAnythingLeft());
    restorer.Continue();
    EXPECT_FALSE(restorer.IsAnythingLeft());
    EXPECT_FALSE(positioner.IsInService()) << "his test has ended";
}

// The second method takes the lock of the first one for the user's.
TEST_F(DeviceLockTests, OutlastsTheStatesOfAllMethods)
{
    const IIdentificationService& identification = model.GetIdentificationService();
    const DeviceId device = identification.GetDeviceId();
    const auto getStates = [&](const RestoringCommand& end, std::optional<RestoringCommand> unlock) {
        return DeviceStates{.device = device,
                            .wayBack = {end},
                            .unlock = unlock,
                            .isLocked = true,
                            .restartCount = identification.GetRestartCount(device)};
    };
    LockAsUser(LockUntilRestart);
    positioner.Execute(switchTestMode, std::array<std::uint8_t, 3>{1, 2, 6});
    positioner.Execute(fixCurrent, std::array<std::uint8_t, 4>{0x40, 0x80, 0, 0});
    line.LoseAnswers(0, 1'000);
    const RestoringCommand unlock = {writeLock, {lock_device_code, Unlock}};
    EXPECT_FALSE(restorer.Restore(getStates({switchTestMode}, unlock), TextKey{u""}));
    EXPECT_FALSE(restorer.Restore(getStates({fixCurrent, {loopCurrent, 0}}, std::nullopt), TextKey{u""}));
    line.LoseAnswers(0, 0);
    restorer.Continue();
    EXPECT_TRUE(positioner.IsInService());
    EXPECT_FALSE(restorer.IsAnythingLeft());
}

// The line is moved to the next valve while an answer is lost. If that valve has just got its power, its first answer
// reports a restart. This must not count for the first valve, whose current would then stay fixed.
TEST_F(DeviceLockTests, EndsWhenTheDeviceComesBack)
{
    SimulatedPositioner next;
    next.GetMemory().SetNumber(device_id, 0x112233);
    After(trimInput, 1, [&] {
        line.PlugInto(next);
        LoseRequest();
    });
    Run(u"fSpCalib4mA");
    EXPECT_THAT(instance.TakeEvents("error"), Contains(testing::HasSubstr("fSpCalibration_8")));
    EXPECT_TRUE(next.IsInService());

    line.PlugInto(positioner);
    restorer.Continue();
    EXPECT_TRUE(positioner.IsInService());
}
