#pragma once

#include "platform/text/Text.h"

#include <memory>

class CDeviceWorker;

/// Runs the uploads and downloads that the frame requests, on the worker thread. The frame identifies them by invoke
/// ids.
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
    /// Returns whether a transfer is running or queued.
    bool AreAccepted() const;

private:
    class Accepted;

    static void Perform(CDeviceWorker& worker, const Direction& direction, const Text& invokeId, Accepted& accepted);

    CDeviceWorker& m_worker;
    /// The requests share it.
    const std::shared_ptr<Accepted> m_accepted;
};
