#pragma once

#include <chrono>

namespace Threading {

/// The event loop of a UI toolkit, as the waits of its thread see it.
///
/// The toolkit's loop runs the thread while nobody waits; a wait runs the loop. Calls of other threads are served by
/// the wait itself, never inside `ProcessEvents`. So an implementation drops keyboard and mouse input exactly while
/// `ProcessEvents` runs, and a dialog that a served call opens, which runs a loop of its own, gets its input.
class IEventLoop
{
public:
    virtual ~IEventLoop() = default;

    /// Something has arrived for the thread. Ends `ProcessEvents`: the one that runs, or else the next one at once.
    /// When the toolkit runs the loop, it is to call `ServeCalls` of the thread's apartment soon.
    /// Comes from any thread, with locks held: only leave a note for the loop.
    virtual void Wake() = 0;

    /// Handles the events of the thread's windows until `Wake`, or until the time is up: at least what is there.
    virtual void ProcessEvents(std::chrono::milliseconds longest) = 0;
};

} // namespace Threading
