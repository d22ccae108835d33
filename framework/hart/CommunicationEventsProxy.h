#pragma once

#include "interfaces/fdt/FdtCommunicationEvents.h"
#include "interfaces/fdt/FdtCommunicationEvents2.h"
#include "platform/com/ComObject.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Waitable.h"

#include <list>

/// Receives what a channel reports, on whatever thread.
class ICommunicationEventSink
{
public:
    virtual ~ICommunicationEventSink() = default;

    virtual void OnAbort(const Text& communicationReference) noexcept = 0;
    /// The document on the channel's version is empty when the channel has none.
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
    /// Waits until no call is running in the sink, except for those that this one is part of.
    virtual HRESULT ReleaseEventSink() = 0;
};

/// Stands between a channel and its user, because the channel may keep and call it after the user has gone. Any thread
/// may call it directly.
class CCommunicationEventsProxy
    : public ComObject<IFdtCommunicationEvents, IFdtCommunicationEvents2, IEventsProxyControl>,
      private Threading::Waitable
{
public:
    static constexpr Guid ClassId = u"F40E95DA-D29C-4C89-9E07-89F616011585"_guid;
    /// Makes the class known to this process.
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

    /// Whether the calling thread need not wait for any call that runs in the sink.
    bool TakeSignal() override;

    ICommunicationEventSink* m_sink = nullptr;
    std::list<Threading::CallChain> m_runningCalls;
};
