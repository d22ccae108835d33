#pragma once

#include <chrono>

namespace Threading {

/// Connects the event loop of a UI toolkit with the waits of its thread.
///
/// The toolkit's loop runs the thread until some code waits. That wait then runs the loop with `ProcessEvents`, and
/// serves the calls of other threads itself, between these calls. An implementation discards keyboard and mouse input
/// while `ProcessEvents` runs, but not while a served call shows a dialog.
class IEventLoop
{
public:
    virtual ~IEventLoop() = default;

    /// This is called when something has arrived for the thread. Ends `ProcessEvents` at once: the running call, or
    /// else the next one. When the toolkit runs the loop, it must soon call `ServeCalls` of the thread's apartment. Any
    /// thread may call this while it holds locks, so only leave a note for the loop.
    virtual void Wake() = 0;

    /// Handles the events of the thread's windows until `Wake`, or until the time is up. Always handles the events that
    /// have already arrived.
    virtual void ProcessEvents(std::chrono::milliseconds longest) = 0;
};

} // namespace Threading
