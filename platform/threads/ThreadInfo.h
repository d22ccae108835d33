#pragma once

#include "platform/threads/Event.h"

#include <functional>
#include <memory>

namespace Threading {

/// A thread that was started. Copies mean the same thread.
class ThreadInfo
{
public:
    /// No thread.
    ThreadInfo() = default;

    /// Starts a thread that runs the function, which must not throw. No thread when the system has none to give.
    static ThreadInfo Start(std::function<void()> function);

    bool IsValid() const { return m_thread != nullptr; }

    /// Signalled once the thread has ended.
    Waitable& GetHandle() const;

    /// Forgets the thread; one that runs goes on by itself.
    void Close();

    friend bool operator==(const ThreadInfo&, const ThreadInfo&) = default;

private:
    struct Thread;

    std::shared_ptr<Thread> m_thread;
};

} // namespace Threading
