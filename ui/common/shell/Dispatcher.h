#pragma once

#include "platform/com/ComPtr.h"

#include <deque>
#include <functional>

/// Decides when a control's code runs, so that no view is deleted while one of its handlers still uses it.
///
/// Each call from outside is an event or a task. Events run at once and may nest: showing a view raises one.
/// Tasks wait until the outermost event has ended and never nest. Both also run while the frame's thread waits for the
/// core. All calls come on the thread of the control's windows.
class Dispatcher
{
public:
    /// The control owns the dispatcher. An event or task can release the control, which lives until that has ended.
    explicit Dispatcher(IUnknown& control) : m_control(control) {}
    Dispatcher(const Dispatcher&) = delete;
    Dispatcher& operator=(const Dispatcher&) = delete;

    /// Runs the function as an event and returns its result. Logs exceptions and returns false.
    bool Handle(const std::function<bool()>& event);

    /// Runs the task later. Each turn of the event loop runs one task, in the order of arrival.
    void Post(std::function<void()> task);

    /// Returns whether an event or a task is running.
    bool IsHandling() const { return m_depth > 0; }

    /// Drops all waiting and later tasks.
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
