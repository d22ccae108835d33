#pragma once

#include "interfaces/fdt/FdtCommunicationEvents.h"
#include "interfaces/fdt/FdtCommunicationEvents2.h"
#include "platform/com/ComObject.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Waitable.h"

#include <list>

/// Receives what a channel reports. The channel may call it on any thread.
class ICommunicationEventSink
{
public:
    virtual ~ICommunicationEventSink() = default;

    virtual void OnAbort(const Text& communicationReference) noexcept = 0;
    /// `parentInformation` is the document on the channel's version. It is empty when the channel has none.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentInformation,
                                   const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;
};

class IEventsProxyControl : public IUnknown
{
public:
    static constexpr Guid Iid = u"A946729B-AEC1-4529-BE46-71A3C2E374E0"_guid;

    virtual HRESULT SetEventSink(ICommunicationEventSink* sink) = 0;
    /// Waits until no call is running in the sink, except for calls that this one is part of.
    virtual HRESULT ReleaseEventSink() = 0;
};

/// Passes the events of a channel on to their user. The channel may keep the proxy and call it after the user has gone.
/// Any thread may call it directly.
class CCommunicationEventsProxy
    : public ComObject<IFdtCommunicationEvents, IFdtCommunicationEvents2, IEventsProxyControl>,
      private Threading::Waitable
{
public:
    static constexpr Guid ClassId = u"F40E95DA-D29C-4C89-9E07-89F616011585"_guid;
    /// Registers the class in this process.
    static void Register();

    HRESULT SetEventSink(ICommunicationEventSink* sink) override;
    HRESULT ReleaseEventSink() override;

    HRESULT OnAbort(const Text& communicationReference) override;
    HRESULT OnConnectResponse(const Text& invokeId, const Text& response) override;
    HRESULT OnConnectResponse2(const Text& invokeId, const Text& parentInformation, const Text& response) override;
    HRESULT OnDisconnectResponse(const Text& invokeId, const Text& response) override;
    HRESULT OnTransactionResponse(const Text& invokeId, const Text& response) override;

private:
    template <typename Call>
    HRESULT Forward(const Call& call);

    /// Returns whether the calling thread needn't wait for any call in the sink.
    bool TakeSignal() override;

    ICommunicationEventSink* m_sink = nullptr;
    std::list<Threading::CallChain> m_runningCalls;
};
