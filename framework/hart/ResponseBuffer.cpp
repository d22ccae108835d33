/*
 * Hands completed requests from the threads that deliver them to a single waiting thread. A
 * response that the waiter wants is moved straight into its request; others stay queued until
 * Wait, DiscardResponse or Clear takes them. The waiter publishes its stack record through
 * m_awaited, and the result TimedOut in that record also means that the wait is still open.
 */
#include "framework/hart/ResponseBuffer.h"

#include "platform/threads/Wait.h"

#include <algorithm>

namespace {

bool Matches(const Text& invokeId, const Text& awaited)
{
    return awaited.IsEmpty() || invokeId == awaited;
}

} // namespace

bool CResponseBuffer::AddResponse(RequestItem request)
{
    const std::lock_guard lock(m_lock);
    if (!m_isEnabled)
        return false;

    if (IsAwaited(request.invokeId)) {
        m_awaited->request = std::move(request);
        EndWait(WaitResult::Received);
    } else {
        m_queue.push_back(std::move(request));
    }
    return true;
}

WaitResult CResponseBuffer::Wait(const Text& invokeId, RequestItem& request, std::chrono::milliseconds timeout)
{
    AwaitedRequest awaited{invokeId, request};
    {
        const std::lock_guard lock(m_lock);
        // Looks in the queue before checking m_isEnabled, so a response that came before the
        // buffer was disabled can still be fetched. The lock is held until m_awaited is set, so no
        // response can slip in between.
        if (auto response = TakeResponse(invokeId)) {
            request = *std::move(response);
            return WaitResult::Received;
        }
        if (!m_isEnabled)
            return WaitResult::Closed;
        if (m_awaited)
            return WaitResult::OtherIsWaiting;
        m_awaited = &awaited;
    }

    WaitForHandlePumping(*this, timeout);

    // The wait itself ran without the lock. A response that arrives after the time limit but
    // before this line still counts as received. Once the pointer is null, nobody writes to the
    // stack record any more.
    const std::lock_guard lock(m_lock);
    m_awaited = nullptr;
    return awaited.result;
}

bool CResponseBuffer::IsAwaited(const Text& invokeId) const
{
    // After a wait has got its result, a further matching response goes to the queue instead of
    // overwriting the first.
    return m_awaited && m_awaited->result == WaitResult::TimedOut && Matches(invokeId, m_awaited->invokeId);
}

void CResponseBuffer::EndWait(WaitResult result)
{
    m_awaited->result = result;
    WakeWaiters();
}

std::optional<RequestItem> CResponseBuffer::TakeResponse(const Text& invokeId)
{
    const auto found =
        std::ranges::find_if(m_queue, [&](const auto& request) { return Matches(request.invokeId, invokeId); });
    if (found == m_queue.end())
        return std::nullopt;
    RequestItem request = std::move(*found);
    m_queue.erase(found);
    return request;
}

void CResponseBuffer::DiscardResponse(const Text& invokeId)
{
    const std::lock_guard lock(m_lock);
    TakeResponse(invokeId);
}

void CResponseBuffer::Clear()
{
    const std::lock_guard lock(m_lock);
    m_queue.clear();
}

void CResponseBuffer::SetEnabled(bool enabled)
{
    const std::lock_guard lock(m_lock);
    m_isEnabled = enabled;
    // The check of the result keeps a response that was just received from being turned into
    // Closed.
    if (!enabled && m_awaited && m_awaited->result == WaitResult::TimedOut)
        EndWait(WaitResult::Closed);
}
