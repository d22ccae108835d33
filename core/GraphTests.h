#pragma once

#include <cstdint>
#include <memory>

class CDeviceWorker;

/// Runs the tests of the device whose graphs the compare window shows.
class CGraphTests
{
public:
    explicit CGraphTests(CDeviceWorker& worker);

    /// The controls are notified of the start and the end. The test doesn't run when it isn't the expected device that
    /// answers.
    void QueueStepTest(std::int32_t methodId);
    /// Returns whether a test is running or queued.
    bool IsTestRunning() const;
    /// When the compare window closes, a running test ends, and a queued one never starts.
    void SetCompareViewStatus(bool isOpen);

private:
    struct State;

    CDeviceWorker& m_worker;
    /// The requests share it.
    const std::shared_ptr<State> m_state;
};
