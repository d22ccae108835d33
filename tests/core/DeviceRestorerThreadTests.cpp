#include "device_model/methods/DeviceRestorer.h"
#include "frame/FastClock.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "positioner/ParameterIds.h"
#include "runtime/UserDialog.h"
#include "tests/core/WorkerFixture.h"

#include <array>

using namespace std::chrono_literals;
using namespace testing;
using Threading::CEvent;

namespace {

constexpr std::uint8_t lock = 71;
constexpr std::uint8_t switchTestMode = 137;

/// A cable has slipped while a test of the valve was running. The test has ended, but the device doesn't know it.
class DeviceRestorerThreadTests : public WorkerFixture
{
protected:
    DeviceRestorerThreadTests()
    {
        Serve([this] { EXPECT_TRUE(m_worker->GetDevice().IsExpectedDevice()); });
        m_device.Execute(lock, std::array<std::uint8_t, 1>{1});
        m_device.Execute(switchTestMode, std::array<std::uint8_t, 3>{1, 2, 6});
        EXPECT_FALSE(m_device.IsInService());

        m_channel->SetPluggedIn(false);
        Serve([this] {
            IDeviceModel& model = m_worker->GetDevice().GetModel();
            const IIdentificationService& identification = model.GetIdentificationService();
            const DeviceId device = identification.GetDeviceId();
            EXPECT_FALSE(model.GetMethodEnvironment().restorer.Restore(
                {.device = device,
                 .wayBack = {{switchTestMode}, {lock, {ParameterIds::lock_device_code, 0}}},
                 .restartCount = identification.GetRestartCount(device)},
                TextKey{u"VALVE_TEST_NOT_ENDED"}));
        });
        EXPECT_THAT(m_frame->TakeCalls(), Contains(HasSubstr("VALVE_TEST_NOT_ENDED")).Times(1));
    }

    /// Returns when the worker is done with it.
    void Serve(const std::function<void()>& work)
    {
        CEvent hasEnded(CEvent::Mode::ManualReset);
        auto request = std::make_unique<CommandRequest>(work);
        request->onEnd = [&](bool) { hasEnded.Set(); };
        EXPECT_TRUE(m_worker->QueueRequest(std::move(request)));
        WaitForHandlePumping(hasEnded);
    }

    void Release()
    {
        m_worker->StartShutdown();
        EXPECT_NE(m_frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
    }

    CEvent m_never{CEvent::Mode::ManualReset};

private:
    FastClock m_clock;
    const FastClock::Hurry m_hurry{m_clock, 100};
};

} // namespace

TEST_F(DeviceRestorerThreadTests, ValveReturnsWithoutAnyRequest)
{
    WaitForHandlePumping(m_never, 20s);
    EXPECT_FALSE(m_device.IsInService());
    EXPECT_LT(m_channel->TakeCalls().size(), 30U);
    m_channel->SetPluggedIn(true);
    WaitForHandlePumping(m_never, 20s);
    EXPECT_TRUE(m_device.IsInService());
    EXPECT_THAT(m_frame->TakeCalls(), Not(Contains(StartsWith("OnErrorMessage")))) << "the user knows it already";
}

// The user may read a page or a message for hours.
TEST_F(DeviceRestorerThreadTests, ValveReturnsWhileTheUserIsAsked)
{
    m_channel->SetPluggedIn(true);
    IOperations& operations = m_worker->GetDevice().GetModel().GetOperations();
    m_worker->QueueRequest(
        std::make_unique<CommandRequest>([&] { operations.ExecuteMethodByName(u"warning_message", OnlineControl); }));
    WaitForHandlePumping(m_never, 20s);
    EXPECT_TRUE(operations.IsMethodRunning());
    EXPECT_TRUE(m_device.IsInService());
    operations.CancelMethod();
}

TEST_F(DeviceRestorerThreadTests, ValveReturnsWhileAMessageIsOpen)
{
    m_channel->SetPluggedIn(true);
    bool hasReturned = false;
    m_frame->reactions["UserDialog"] = [&] {
        WaitForHandlePumping(m_never, 20s);
        hasReturned = m_device.IsInService();
    };
    Serve([this] {
        CUserDialog(m_instance->GetContainerServices()).ShowDialog(Fdt::MessageType::Stop, u"Title", u"Text");
    });
    EXPECT_TRUE(hasReturned);
}

TEST_F(DeviceRestorerThreadTests, ReleaseBringsTheValveBack)
{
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
