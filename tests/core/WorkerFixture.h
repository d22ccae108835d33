#pragma once

#include "core/DeviceWorker.h"
#include "frame/FrameHost.h"
#include "frame/HartChannel.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "framework/hart/CommunicationEventsProxy.h"
#include "interfaces/ui/UserInterfaces.h"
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
        m_worker->Stop();
        m_instance->Terminate();
    }

    /// What the user interface has heard until now.
    const std::vector<std::string>& GetUpdates() const
    {
        // One comes after the other, so this is the last.
        m_instance->GetUIManager().NotifyControl(OnlineControl, UpdateCode::MethodMenu, u"last");
        while (m_control->updates.empty() || m_control->updates.back() != "5002 last")
            Threading::Apartment::Current()->WaitUntil([] { return false; }, std::chrono::milliseconds(1));
        m_control->updates.pop_back();
        return m_control->updates;
    }

private:
    const Threading::ApartmentScope m_apartment;
    IDTMBaseCallback m_callback;

public:
    SimulatedPositioner m_device;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_device);
    const ComPtr<FakeControl> m_control = MakeCom<FakeControl>();
    const std::shared_ptr<CDTMBaseImpl> m_instance = std::make_shared<CDTMBaseImpl>(m_callback);
    const std::shared_ptr<CDeviceWorker> m_worker = std::make_shared<CDeviceWorker>(m_instance);
};
