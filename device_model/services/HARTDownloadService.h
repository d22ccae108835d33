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
    /// After a cancel, the device keeps the values that were already written. So the instance must still store that it
    /// has modified the device.
    bool IsUndoneByCancel() const override { return false; }
    bool TransferParameter(std::int32_t parameterId) override;
    bool ExecuteCommand(const CCommandIdentifier& identifier) override;
};
