#pragma once

#include "core/DeviceWorker.h"
#include "frame/FrameHost.h"
#include "frame/HartChannel.h"
#include "frame/ServeUntil.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "framework/hart/CommunicationEventsProxy.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "tests/framework/FakeControl.h"

#include <gmock/gmock.h>

/// The worker of an instance that has its channel, with an open user interface.
class WorkerFixture : public testing::Test
{
public:
    WorkerFixture()
    {
        CCommunicationEventsProxy::Register();
        m_instance->Initialize();
        m_instance->GetFrameInterfaces().SetFdtContainer(m_frame.Get());
        m_instance->GetFrameInterfaces().SetFdtCommunication(m_channel.Get());
        m_instance->GetUIManager().RegisterControl(OnlineControl, u"control", m_control.Get());
        m_instance->GetStatus().SetState(DtmState::CommunicationSet, {}, StateChange::Forced);

        CDevice& device = m_worker->GetDevice();
        device.GetSlaveAddress().SetSlaveAddress(0);
        device.CreateModel(u"");
        device.SetCommunication();
        m_worker->Start();
    }
    ~WorkerFixture() override
    {
        Unblock();
        m_worker->Stop();
        m_instance->Terminate();
    }

    /// What the user interface has heard until now.
    const std::vector<std::string>& GetUpdates() const
    {
        // One comes after the other, so this is the last.
        m_instance->GetUIManager().NotifyControl(OnlineControl, UpdateCode::MethodMenu, u"last");
        EXPECT_TRUE(
            ServeUntil([this] { return !m_control->updates.empty() && m_control->updates.back() == "5002 last"; }));
        m_control->updates.pop_back();
        return m_control->updates;
    }

    /// Returns when the worker has done the work, and all that was queued before.
    void Serve(const std::function<void()>& work)
    {
        Threading::CEvent hasEnded(Threading::CEvent::Mode::ManualReset);
        auto request = std::make_unique<CommandRequest>(work);
        request->onEnd = [&](bool) { hasEnded.Set(); };
        EXPECT_TRUE(m_worker->QueueRequest(std::move(request)));
        WaitForHandlePumping(hasEnded);
    }
    void Finish()
    {
        Serve([] {});
    }

    /// Returns when the worker is busy. It stays so until it is let go.
    void Block()
    {
        m_worker->QueueRequest(std::make_unique<CommandRequest>([this] {
            m_isBlocked.Set();
            WaitForHandlePumping(m_letGo);
        }));
        WaitForHandlePumping(m_isBlocked);
    }
    void Unblock() { m_letGo.Set(); }

private:
    const Threading::ApartmentScope m_apartment;
    IDTMBaseCallback m_callback;
    Threading::CEvent m_isBlocked{Threading::CEvent::Mode::ManualReset};
    Threading::CEvent m_letGo{Threading::CEvent::Mode::ManualReset};

public:
    SimulatedPositioner m_device;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_device);
    const ComPtr<FakeControl> m_control = MakeCom<FakeControl>();
    const std::shared_ptr<CDTMBaseImpl> m_instance = std::make_shared<CDTMBaseImpl>(m_callback);
    const std::shared_ptr<CDeviceWorker> m_worker = std::make_shared<CDeviceWorker>(m_instance);
};
