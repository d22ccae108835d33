#pragma once

#include "device_model/CommandIdentifier.h"

#include <cstdint>
#include <string>
#include <vector>

enum class TransferResult : std::uint8_t
{
    Completed,
    Failed,
    Canceled,
};

/// Transfers all parameters. An upload reads them from the device into the offline data set, and a download writes them
/// to the device.
///
/// The frame's thread prepares and cancels. The worker thread transfers, and holds the lock on the instance's data set
/// meanwhile.
class ITransferService
{
public:
    virtual ~ITransferService() = default;

    /// Adds a parameter. They are transferred in this order.
    virtual void AddParameter(std::int32_t parameterId) = 0;
    /// Removes a parameter. If it was added several times, only the first entry goes.
    virtual void RemoveParameter(std::int32_t parameterId) = 0;
    virtual void ClearParameters() = 0;
    virtual bool HasParameter(std::int32_t parameterId) const = 0;
    virtual const std::vector<std::int32_t>& GetParameterIds() const = 0;
    /// Lists the parameters for the user, in one line.
    virtual std::u16string GetParameterNames() const = 0;
    /// Returns whether the last transfer was a download that has taken values over from the device.
    virtual bool HasTakenOverValues() const { return false; }
    /// Adds a command. Commands are sent after the parameters.
    virtual void AddCommand(const CCommandIdentifier& identifier) = 0;
    /// Sets the parameter by which users know the device. When a download finds another name in the device, it tells
    /// the user, who may have meant another device.
    virtual void SetNameParameter(std::int32_t parameterId) = 0;

    /// Asks the user if edits that he hasn't applied would be lost. Returns false when he wants to keep them. Then
    /// don't start the transfer.
    virtual bool PrepareTransfer() = 0;
    /// Transfers everything. If an upload doesn't complete, the data set is as it was before. Failures are reported to
    /// the user and logged.
    virtual TransferResult PerformTransfer() = 0;
    /// Ends the transfer before its next parameter or command. If none is running, the next transfer ends at once,
    /// unless you call `ForgetCancel`.
    virtual void Cancel() = 0;
    virtual void ForgetCancel() = 0;
};
