#pragma once

class CDeviceWorker;
class CTransfers;

/// Ends the edits of the offline data set. What is stored goes to the frame, too.
class CDataSetEdits
{
public:
    CDataSetEdits(CDeviceWorker& worker, const CTransfers& transfers) : m_worker(worker), m_transfers(transfers) {}

    /// Stores nothing when others hold the data set, or during a transfer, which could undo it. The user hears of it,
    /// and the edit stays open.
    void CommitOfflineEdit();
    /// Asks the user whether he wants to keep what he has changed.
    void ConfirmCloseOfflineEdit();

private:
    void ReportDataSetInUse();

    CDeviceWorker& m_worker;
    const CTransfers& m_transfers;
};
