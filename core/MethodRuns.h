#pragma once

#include "platform/text/Text.h"

#include <memory>

class CDeviceWorker;

/// Runs the device methods that user interfaces ask for.
class CMethodRuns
{
public:
    explicit CMethodRuns(CDeviceWorker& worker);

    /// Makes the worker run a device method. Returns whether it will. Only then is the control notified of the end.
    bool Start(const Text& controlKey, const Text& methodName);
    /// Cancels the running method and those that are queued, as nobody would answer their pages.
    void Cancel();
    /// Returns whether a method is running or queued.
    bool IsRunning() const;

    class CRun;
    /// Announces methods that somebody else makes the worker run. They count as running until the result is destroyed.
    std::shared_ptr<CRun> Announce();

private:
    struct State;

    CDeviceWorker& m_worker;
    /// The runs share it.
    const std::shared_ptr<State> m_state;
};

class CMethodRuns::CRun
{
public:
    explicit CRun(std::shared_ptr<State> state);
    ~CRun();
    CRun(const CRun&) = delete;
    CRun& operator=(const CRun&) = delete;

    /// Call it before the methods begin. Returns false when a user interface has cancelled them, as they must not then.
    bool Begin();
    bool IsCancelled() const;

private:
    const std::shared_ptr<State> m_state;
    const int m_cancelCount;
    bool m_hasBegun = false;
};
