#pragma once

#include <functional>

/// Runs something on a thread of its own, so that the caller can return first.
class CInvokeDecoupler
{
public:
    /// Nobody waits for the thread: the function shares ownership of all that it uses. Answers whether it runs.
    static bool StartDecoupledThread(std::function<void()> function);
};
