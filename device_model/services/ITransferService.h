#pragma once

#include <cstdint>

enum class TransferResult : std::uint8_t
{
    Completed,
    Failed,
    Canceled,
};

/// The upload, which fills the offline data set from the device, or the download, which does the opposite.
///
/// The frame's thread prepares and cancels. The worker thread transfers, and holds the lock on the instance's data set
/// meanwhile.
class ITransferService
{
public:
    virtual ~ITransferService() = default;

    /// Parameters are transferred in the order in which they were added.
    virtual void AddParameter(std::int32_t parameterId) = 0;

    /// Asks the user when edits would be lost that he has not applied. False when he wants to keep them: then nothing
    /// may be transferred.
    virtual bool PrepareTransfer() = 0;
    /// Unless an upload completes, the data set is as it was before. What fails is reported to the user and the log.
    virtual TransferResult PerformTransfer() = 0;
    /// The transfer ends before its next parameter. Without one, the next transfer ends at once.
    virtual void Cancel() = 0;
};
