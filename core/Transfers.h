#pragma once

#include "platform/text/Text.h"

#include <memory>

class CDeviceWorker;

/// The uploads and downloads that the frame requests. It identifies them by invoke ids. They run on the worker thread.
class CTransfers
{
public:
    struct Direction;
    static const Direction Upload;
    static const Direction Download;

    explicit CTransfers(CDeviceWorker& worker);

    /// Returns whether the transfer was accepted. If so, an event reports its end.
    bool Request(const Direction& direction, const Text& invokeId);
    /// Does nothing when no transfer has this invoke id.
    void Cancel(const Text& invokeId);
    /// Whether any is queued or running.
    bool AreAccepted() const;

private:
    class Accepted;

    static void Perform(CDeviceWorker& worker, const Direction& direction, const Text& invokeId, Accepted& accepted);

    CDeviceWorker& m_worker;
    /// Shared with the requests.
    const std::shared_ptr<Accepted> m_accepted;
};
