#include "device_model/methods/DeviceRestorer.h"
#include "frame/FastClock.h"
#include "positioner/ParameterIds.h"
#include "runtime/UserDialog.h"
#include "tests/core/WorkerFixture.h"
#include "tests/support/DeviceCommands.h"

#include <array>

using namespace std::chrono_literals;
using namespace DeviceCommands;
using namespace testing;

namespace {

/// A cable has slipped while a test of the valve was running. The test has ended, but the device doesn't know it.
class DeviceRestorerThreadTests : public WorkerFixture
{
protected:
    DeviceRestorerThreadTests()
    {
        Serve([this] { EXPECT_TRUE(m_worker->GetDevice().IsExpectedDevice()); });
        m_device.Execute(writeLock, std::array<std::uint8_t, 1>{1});
        m_device.Execute(switchTestMode, std::array<std::uint8_t, 3>{1, 2, 6});
        EXPECT_FALSE(m_device.IsInService());

        m_channel->SetPluggedIn(false);
        Serve([this] {
            IDeviceModel& model = m_worker->GetDevice().GetModel();
            const IIdentificationService& identification = model.GetIdentificationService();
            const DeviceId device = identification.GetDeviceId();
            EXPECT_FALSE(model.GetMethodEnvironment().restorer.Restore(
                {.device = device,
                 .wayBack = {{switchTestMode}},
                 .unlock = RestoringCommand{writeLock, {ParameterIds::lock_device_code, 0}},
                 .restartCount = identification.GetRestartCount(device)},
                TextKey{u"VALVE_TEST_NOT_ENDED"}));
        });
        EXPECT_THAT(m_frame->TakeCalls(), Contains(HasSubstr("VALVE_TEST_NOT_ENDED")).Times(1));
    }
    ~DeviceRestorerThreadTests() override
    {
        m_worker->Stop(); // It uses the clock.
    }

    void Release()
    {
        m_worker->StartShutdown();
        EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
    }

    bool AwaitReturn()
    {
        return ServeUntil([this] { return m_device.IsInService(); });
    }

    FastClock m_clock;

private:
    const FastClock::Hurry m_hurry{m_clock, 100};
};

} // namespace

TEST_F(DeviceRestorerThreadTests, ValveReturnsWithoutAnyRequest)
{
    m_clock.Sleep(20s);
    EXPECT_FALSE(m_device.IsInService());
    EXPECT_LT(m_channel->TakeCalls().size(), 30U);
    m_channel->SetPluggedIn(true);
    EXPECT_TRUE(AwaitReturn());
    Finish();
    EXPECT_THAT(m_frame->TakeCalls(), Not(Contains(StartsWith("OnErrorMessage")))) << "the user knows it already";
}

// The user may read a page or a message for hours.
TEST_F(DeviceRestorerThreadTests, ValveReturnsWhileTheUserIsAsked)
{
    IOperations& operations = m_worker->GetDevice().GetModel().GetOperations();
    m_worker->QueueRequest(
        std::make_unique<CommandRequest>([&] { operations.ExecuteMethodByName(u"warning_message", OnlineControl); }));
    EXPECT_TRUE(ServeUntil([this] { return Matches(Contains(StartsWith("5000")))(m_control->updates); }));
    m_channel->SetPluggedIn(true);
    EXPECT_TRUE(AwaitReturn());
    EXPECT_TRUE(operations.IsMethodRunning());
    operations.CancelMethod();
}

TEST_F(DeviceRestorerThreadTests, ValveReturnsWhileAMessageIsOpen)
{
    bool hasReturned = false;
    m_frame->reactions["UserDialog"] = [&] {
        m_channel->SetPluggedIn(true);
        hasReturned = AwaitReturn();
    };
    Serve([this] {
        CUserDialog(m_instance->GetContainerServices()).ShowDialog(Fdt::MessageType::Stop, u"Title", u"Text");
    });
    EXPECT_TRUE(hasReturned);
}

TEST_F(DeviceRestorerThreadTests, ReleaseBringsTheValveBack)
{
    const FastClock::Hurry none(m_clock, 1); // or the channel would soon count as silent
    m_channel->SetPluggedIn(true);
    Release();
    EXPECT_TRUE(m_device.IsInService());
}

TEST_F(DeviceRestorerThreadTests, ReleaseEndsWithoutTheDevice)
{
    Release();
    EXPECT_FALSE(m_device.IsInService());
}

TEST_F(DeviceRestorerThreadTests, ReleaseEndsWithASilentChannel)
{
    m_channel->SetPluggedIn(true);
    Serve([this] {
        m_worker->GetDevice()
            .GetDataSet(DataSetId::Online)
            .SetParameterRawValue(ParameterIds::vSpSimulated, std::array<std::uint8_t, 1>{1});
        m_channel->SetReactions(std::deque(10, HartChannel::Reaction::HoldAnswer));
    });
    Release();
    EXPECT_THAT(m_frame->TakeCalls(), Contains(HasSubstr("SETPOINT_MAY_STAY_FIXED")).Times(1));
}
