#pragma once

class CDeviceWorker;
class CTransfers;

/// Ends the edits of the offline data set. Stored changes are also passed to the frame.
class CDataSetEdits
{
public:
    CDataSetEdits(CDeviceWorker& worker, const CTransfers& transfers) : m_worker(worker), m_transfers(transfers) {}

    /// Stores nothing when the data set is locked, or during a transfer, which could undo the changes. The user is told
    /// then, and the edit stays open.
    void CommitOfflineEdit();
    /// Asks the user whether he wants to keep what he has changed.
    void ConfirmCloseOfflineEdit();
    /// Gives up what the user hasn't applied.
    void DiscardOnlineEntries();

private:
    void ReportDataSetInUse();

    CDeviceWorker& m_worker;
    const CTransfers& m_transfers;
};
