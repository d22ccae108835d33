#pragma once

class CDeviceWorker;

/// Ends the edits of the offline data set. What is stored goes to the frame, too.
class CDataSetEdits
{
public:
    explicit CDataSetEdits(CDeviceWorker& worker) : m_worker(worker) {}

    /// Stores nothing when others hold the data set.
    void CommitOfflineEdit();
    /// Asks the user whether he wants to keep what he has changed.
    void ConfirmCloseOfflineEdit();

private:
    CDeviceWorker& m_worker;
};
