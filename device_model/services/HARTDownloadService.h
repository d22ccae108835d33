#pragma once

#include "device_model/services/TransferService.h"

/// Writes parameters of the offline data set to the device.
class CHARTDownloadService final : public CTransferService
{
public:
    explicit CHARTDownloadService(const CUpDownLoadEnvironment& environment);

    bool PrepareTransfer() override;

private:
    TransferResult Transfer() override;
    /// The device keeps the values that were written, and the instance remembers that it was modified.
    bool IsUndoneByCancel() const override { return false; }
    bool TransferParameter(std::int32_t parameterId) override;
    bool ExecuteCommand(const CCommandIdentifier& identifier) override;
};
