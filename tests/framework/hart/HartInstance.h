/*
 * Puts together a provider and its access with a channel whose device echoes the data, so that
 * tests can make requests without hardware. The constructor gives the channel to the frame
 * interfaces and forces the matching state before it initializes the provider; afterwards the
 * instance is ready to connect.
 */
#pragma once

#include "frame/HartChannel.h"
#include "framework/DTMBaseCallback.h"
#include "framework/DTMBaseImpl.h"
#include "framework/hart/CommunicationProviderEx.h"
#include "framework/hart/HartAccessSynchron.h"
#include "interfaces/Proxies.h"
#include "platform/com/ClassRegistry.h"

#include <memory>

/// Answers the data of the request.
class EchoDevice : public IHartDevice
{
public:
    HartReply Execute(std::uint8_t, std::span<const std::uint8_t> data) override
    {
        return {.data = {data.begin(), data.end()}};
    }
};

/// An instance to which the frame has just given a channel. It is made on the frame's thread.
class HartInstance
{
public:
    enum class Events
    {
        Available,
        Missing,
    };

    explicit HartInstance(Events events = Events::Available)
    {
        RegisterProxies();
        if (events == Events::Missing) {
            // Comes after RegisterProxies, so that it takes the place of the proxy registered
            // there and creating one fails.
            ClassRegistry::Instance().AddBuiltIn(CCommunicationEventsProxy::ClassId,
                                                 [](const Guid&, void**) { return REGDB_E_CLASSNOTREG; });
        }
        base->GetFrameInterfaces().SetFdtCommunication(channel.Get());
        SetState(DtmState::CommunicationSet);
        provider.Initialize();
    }

    DtmState GetState() const { return base->GetStateMachine().GetState(); }
    void SetState(DtmState state) { base->GetStateMachine().SetState(state, {}, StateChange::Forced); }

private:
    struct Callback : IDTMBaseCallback
    {
    };

    // Members are made in the order they stand in: the callback and the device before the base and
    // the channel that are built from them, and the provider before its access.
    Callback m_callback;
    EchoDevice m_device;

public:
    const std::shared_ptr<CDTMBaseImpl> base = std::make_shared<CDTMBaseImpl>(m_callback);
    const ComPtr<HartChannel> channel = MakeCom<HartChannel>(m_device);
    CCommunicationProviderEx provider{base->GetStatus(), base->GetFrameInterfaces()};
    CHartAccessSynchron access{provider};
};
