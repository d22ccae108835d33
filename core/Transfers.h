#pragma once

#include "platform/text/Text.h"

#include <memory>

class CDeviceWorker;

/// The uploads and downloads that the frame asks for, and knows by their invoke ids. They run on the worker.
class CTransfers
{
public:
    struct Direction;
    static const Direction Upload;
    static const Direction Download;

    explicit CTransfers(CDeviceWorker& worker);

    /// Answers whether the transfer was accepted; its end comes as an event then.
    bool Request(const Direction& direction, const Text& invokeId);
    /// Changes nothing when the invoke id has no transfer, or none any more.
    void Cancel(const Text& invokeId);
    /// Whether any waits or runs.
    bool AreAccepted() const;

private:
    class Accepted;

    static void Perform(CDeviceWorker& worker, const Direction& direction, const Text& invokeId, Accepted& accepted);

    CDeviceWorker& m_worker;
    /// Shared with the requests.
    const std::shared_ptr<Accepted> m_accepted;
};
