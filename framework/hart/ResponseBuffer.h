#pragma once

#include "framework/hart/RequestItem.h"
#include "platform/threads/Clock.h"
#include "platform/threads/Waitable.h"

#include <list>
#include <optional>

/// How a wait for a response has ended. The numbers stand in error details.
enum class WaitResult
{
    TimedOut = 0,
    Closed = 1,
    /// Only one can wait at a time.
    OtherIsWaiting = 2,
    Received = 3,
};

/// Carries completed requests from the threads on which responses arrive to the one that waits for them.
class CResponseBuffer : private Threading::Waitable
{
public:
    /// Returns whether the buffer took the request; a closed one takes none.
    bool AddResponse(RequestItem request);

    /// Sets the request when it was received. An empty invoke id means the oldest one.
    WaitResult Wait(const Text& invokeId, RequestItem& request, std::chrono::milliseconds timeout = Forever);

    void DiscardResponse(const Text& invokeId);
    /// Drops responses that nobody waits for.
    void Clear();

    /// A closed buffer ends every wait.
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
    /// Lives on the stack of the thread that waits.
    AwaitedRequest* m_awaited = nullptr;
    bool m_isEnabled = true;
};
