#pragma once

#include <functional>

/// Runs a function on another thread, so that the caller can return first.
class CInvokeDecoupler
{
public:
    /// Nobody waits for the thread, so the function must share ownership of everything that it uses. Returns whether it
    /// was started.
    static bool StartDecoupledThread(std::function<void()> function);
};
