#pragma once

#include <cstdint>
#include <memory>

class CDeviceWorker;

/// The tests that the device runs for the compare window.
class CGraphTests
{
public:
    explicit CGraphTests(CDeviceWorker& worker);

    /// The controls are notified of the start and the end. Nothing runs on a device that isn't the expected one.
    void QueueStepTest(std::int32_t methodId);
    /// Also while a test waits for its turn.
    bool IsTestRunning() const;
    /// A test ends when the window closes.
    void SetCompareViewStatus(bool isOpen);

private:
    struct State;

    CDeviceWorker& m_worker;
    /// Shared with the requests.
    const std::shared_ptr<State> m_state;
};
