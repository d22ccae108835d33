#pragma once

#include "platform/threads/Event.h"

#include <functional>
#include <memory>

namespace Threading {

/// Refers to a thread that was started. Copies refer to the same thread.
class ThreadInfo
{
public:
    /// Refers to no thread.
    ThreadInfo() = default;

    /// Starts a thread that runs the function, which must not throw. The result is invalid when no thread can be
    /// started.
    static ThreadInfo Start(std::function<void()> function);

    bool IsValid() const { return m_thread != nullptr; }

    /// Returns an object that is signalled when the thread has ended.
    Waitable& GetHandle() const;

    /// Forgets the thread. If it is still running, it goes on.
    void Close();

    friend bool operator==(const ThreadInfo&, const ThreadInfo&) = default;

private:
    struct Thread;

    std::shared_ptr<Thread> m_thread;
};

} // namespace Threading
