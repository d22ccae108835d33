#pragma once

#include "platform/threads/ThreadInfo.h"

#include <functional>

namespace Threading {

/// Starts the threads of the core.
class CThreadRunner
{
public:
    /// Runs the function on a new thread, which other threads can call into. An exception that leaves the function is
    /// logged. When no thread could be started, the result is invalid and the function has been destroyed.
    static ThreadInfo Start(std::function<void()> function);
};

} // namespace Threading
