/*
 * Puts together a simulated positioner, the line that observes it, a channel, a frame and the
 * instance under test. A test calls Connect, which configures the instance first, and then works
 * with the public members.
 */
#pragma once

#include "core/DTMCore.h"
#include "frame/HartChannel.h"
#include "frame/Instance.h"
#include "frame/ServeUntil.h"
#include "platform/threads/Apartment.h"
#include "tests/core/ObservedPositioner.h"
#include "tests/core/TestMachine.h"

/// An instance in a frame whose channel leads to a positioner.
class PositionerInstance
{
public:
    PositionerInstance() : instance(frame, Create(), u"DEVICE") {}

    // Create hands over a reference that already counts. Attach takes it without adding another
    // one, which would keep the object alive for ever.
    static ComPtr<IDtm> Create()
    {
        TestMachine();
        void* dtm = nullptr;
        ThrowIfFailed(CDTMCore::Create(IDtm::Iid, &dtm));
        return ComPtr<IDtm>::Attach(static_cast<IDtm*>(dtm));
    }

    bool Configure()
    {
        return instance.StartNew() && instance.SetDeviceType(instance.GetDeviceTypes().at(0)) && instance.Configure();
    }
    bool Connect() { return Configure() && instance.Connect(channel.Get()); }

    /// Returns what the user is told about the end of a report.
    std::string WaitForReport() const
    {
        // Calls that were recorded before count too, and the last match wins. The result is empty
        // if no such call comes in time.
        std::string end;
        ServeUntil([&] {
            for (const std::string& call : frame->calls) {
                if (call.find("could not be created") != call.npos || call.find(".pdf") != call.npos)
                    end = call;
            }
            return !end.empty();
        });
        return end;
    }

private:
    // The order of the members matters. The apartment comes first and goes last, and the instance,
    // built from the frame, goes before the channel, the line and the device.
    const Threading::ApartmentScope m_apartment;

public:
    SimulatedPositioner device;
    ObservedPositioner line{device};
    const ComPtr<FrameHost> frame = MakeCom<FrameHost>();
    const ComPtr<HartChannel> channel = MakeCom<HartChannel>(line);
    Instance instance;
};
