#pragma once

#include "device_model/CommandIdentifier.h"

#include <cstdint>
#include <vector>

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
    /// Only the first, when it was added more than once.
    virtual void RemoveParameter(std::int32_t parameterId) = 0;
    virtual void ClearParameters() = 0;
    virtual bool HasParameter(std::int32_t parameterId) const = 0;
    virtual const std::vector<std::int32_t>& GetParameterIds() const = 0;
    /// Commands are executed after the parameters.
    virtual void AddCommand(const CCommandIdentifier& identifier) = 0;

    /// Asks the user when unapplied edits would be lost. Returns false when he wants to keep them; then nothing may be
    /// transferred.
    virtual bool PrepareTransfer() = 0;
    /// Unless an upload completes, the data set is as it was before. What fails is reported to the user and the log.
    virtual TransferResult PerformTransfer() = 0;
    /// The transfer ends before its next parameter or command. Without one, the next transfer ends at once,
    /// unless `ForgetCancel` is called.
    virtual void Cancel() = 0;
    virtual void ForgetCancel() = 0;
};
