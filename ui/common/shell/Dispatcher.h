#pragma once

#include "platform/com/ComPtr.h"

#include <deque>
#include <functional>

/// Decides when code of a control runs, so that nothing pulls a view away from under a handler that still uses it.
///
/// Whatever comes from outside is an event or a task. Events run at once and may nest: showing a view raises one.
/// Tasks wait until the outermost event has ended and never nest. Both also run while the frame's thread waits for the
/// core. All calls come on the thread of the control's windows.
class Dispatcher
{
public:
    /// The control owns the dispatcher. It stays alive until the event or task that has released it is off the stack.
    explicit Dispatcher(IUnknown& control) : m_control(control) {}
    Dispatcher(const Dispatcher&) = delete;
    Dispatcher& operator=(const Dispatcher&) = delete;

    /// Runs the function as an event. Returns what it returns, or false when it has thrown: the error is logged.
    bool Handle(const std::function<bool()>& event);

    /// Runs the task later, alone: one a turn of the event loop, in the order of arrival.
    void Post(std::function<void()> task);

    /// Whether an event or a task is running.
    bool IsHandling() const { return m_depth > 0; }

    /// Drops the tasks that wait, and all later ones.
    void Close();

private:
    void Run(const std::function<void()>& function);
    void Schedule();
    void RunNextTask();

    IUnknown& m_control;
    std::deque<std::function<void()>> m_tasks;
    int m_depth = 0;
    bool m_isScheduled = false;
    bool m_isClosed = false;
};
