#pragma once

#include <cstdint>

enum class TransferResult : std::uint8_t
{
    Completed,
    Failed,
    Canceled,
};

/// A transfer of a list of parameters between the offline data set and the device.
///
/// The frame's thread prepares and cancels; the worker thread transfers, and holds the lock on the instance's data set
/// meanwhile.
class ITransferService
{
public:
    virtual ~ITransferService() = default;

    /// The list is transferred in the order in which it was made.
    virtual void AddParameter(std::int32_t parameterId) = 0;

    /// The transfer ends before its next parameter. Without one, the next transfer ends at once.
    virtual void Cancel() = 0;
};

/// From the device. Unless the upload completes, the data set is as it was before.
class IUploadService : public ITransferService
{
public:
    /// Keeps the data set as it is, and drops edits that were not applied.
    virtual void PrepareUpload() = 0;
    virtual TransferResult PerformUploadFromDevice() = 0;
};

/// To the device. It leaves the data set alone.
class IDownloadService : public ITransferService
{
public:
    /// False when there are edits that were not applied, and the user doesn't want to lose them.
    virtual bool PrepareDownload() = 0;
    virtual TransferResult PerformDownloadToDevice() = 0;
};
