/*
 * Stands between a channel and a sink that may go away while events still arrive. The event
 * methods end in Forward, which notes the caller's call chain in m_runningCalls, calls the sink
 * without the lock and then removes the chain. ReleaseEventSink first clears the sink and then
 * waits on that list, so the sink may be destroyed once it returns, unless the release runs inside
 * a sink call.
 */
#include "framework/hart/CommunicationEventsProxy.h"

#include "platform/com/ClassRegistry.h"
#include "platform/threads/Wait.h"

#include <algorithm>

using Threading::Apartment;
using Threading::CallChain;

void CCommunicationEventsProxy::Register()
{
    ClassRegistry::Instance().AddBuiltIn(ClassId, CreateObject<CCommunicationEventsProxy>);
}

HRESULT CCommunicationEventsProxy::SetEventSink(ICommunicationEventSink* sink)
{
    const std::lock_guard lock(m_lock);
    m_sink = sink;
    return S_OK;
}

HRESULT CCommunicationEventsProxy::ReleaseEventSink()
{
    SetEventSink(nullptr);
    WaitForHandlePumping(*this);
    return S_OK;
}

bool CCommunicationEventsProxy::TakeSignal()
{
    const Apartment& thread = *Apartment::Current();
    // An empty list also gives true. A chain that this thread is part of can't end before the wait
    // does, so waiting for it would deadlock.
    return std::ranges::all_of(m_runningCalls, [&](const CallChain& call) { return thread.IsPartOf(call); });
}

template <typename Call>
HRESULT CCommunicationEventsProxy::Forward(const Call& call)
{
    std::unique_lock lock(m_lock);
    if (!m_sink)
        return S_OK;
    ICommunicationEventSink& sink = *m_sink;
    // The sink is read and the chain noted under one lock. A release therefore finds this call in
    // the list, or the call finds no sink.
    const auto running = m_runningCalls.insert(m_runningCalls.end(), Apartment::Current()->GetChain());
    lock.unlock();

    call(sink);

    // The list iterator has stayed valid although other calls may have come and gone.
    lock.lock();
    m_runningCalls.erase(running);
    WakeWaiters();
    return S_OK;
}

HRESULT CCommunicationEventsProxy::OnAbort(const Text& communicationReference)
{
    return Forward([&](ICommunicationEventSink& sink) { sink.OnAbort(communicationReference); });
}

HRESULT CCommunicationEventsProxy::OnConnectResponse(const Text& invokeId, const Text& response)
{
    return OnConnectResponse2(invokeId, {}, response);
}

HRESULT CCommunicationEventsProxy::OnConnectResponse2(const Text& invokeId, const Text& parentInformation,
                                                      const Text& response)
{
    return Forward(
        [&](ICommunicationEventSink& sink) { sink.OnConnectResponse(invokeId, parentInformation, response); });
}

HRESULT CCommunicationEventsProxy::OnDisconnectResponse(const Text& invokeId, const Text& response)
{
    return Forward([&](ICommunicationEventSink& sink) { sink.OnDisconnectResponse(invokeId, response); });
}

HRESULT CCommunicationEventsProxy::OnTransactionResponse(const Text& invokeId, const Text& response)
{
    return Forward([&](ICommunicationEventSink& sink) { sink.OnTransactionResponse(invokeId, response); });
}
