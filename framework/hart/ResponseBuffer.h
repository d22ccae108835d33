#pragma once

#include "framework/hart/RequestItem.h"
#include "platform/threads/Clock.h"
#include "platform/threads/Waitable.h"

#include <list>
#include <optional>

/// Tells how a wait for a response has ended. The numbers appear in error details.
enum class WaitResult
{
    TimedOut = 0,
    Closed = 1,
    /// Another thread is waiting, and only one can.
    OtherIsWaiting = 2,
    Received = 3,
};

/// Passes completed requests from the threads on which responses arrive to the thread that waits for them.
class CResponseBuffer : private Threading::Waitable
{
public:
    /// Returns whether the buffer has taken the request. A disabled buffer takes none.
    bool AddResponse(RequestItem request);

    /// Sets `request` when its response was received. An empty invoke id stands for the oldest response.
    WaitResult Wait(const Text& invokeId, RequestItem& request, std::chrono::milliseconds timeout = Forever);

    void DiscardResponse(const Text& invokeId);
    /// Removes all responses that nobody waits for.
    void Clear();

    /// Disabling the buffer ends every wait.
    void SetEnabled(bool enabled);

private:
    struct AwaitedRequest
    {
        const Text& invokeId;
        RequestItem& request;
        WaitResult result = WaitResult::TimedOut;
    };

    // These need the lock.
    std::optional<RequestItem> TakeResponse(const Text& invokeId);
    bool IsAwaited(const Text& invokeId) const;
    void EndWait(WaitResult result);
    bool TakeSignal() override { return m_awaited->result != WaitResult::TimedOut; }

    std::list<RequestItem> m_queue;
    /// This points to the stack of the waiting thread. It is null when no thread waits.
    AwaitedRequest* m_awaited = nullptr;
    bool m_isEnabled = true;
};
