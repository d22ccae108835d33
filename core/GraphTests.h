#pragma once

#include <cstdint>
#include <memory>

class CDeviceWorker;

/// The tests that the compare window has the device do.
class CGraphTests
{
public:
    explicit CGraphTests(CDeviceWorker& worker);

    /// The controls hear of the start and of the end. Nothing runs when the device is another one.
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
