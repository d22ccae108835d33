#pragma once

#include "device_model/services/TransferService.h"

/// Reads parameters from the device into the offline data set.
class CHartUploadService final : public CTransferService
{
public:
    explicit CHartUploadService(const CUpDownLoadEnvironment& environment);

    /// Never asks the user. His edits are dropped when the upload begins, and come back unless it completes.
    bool PrepareTransfer() override { return true; }

private:
    TransferResult Transfer() override;
    bool IsUndoneByCancel() const override { return true; }
    std::u16string DescribeIncomplete(TransferResult result) const override;
    bool TransferParameter(std::int32_t parameterId) override;
    bool ExecuteCommand(const CCommandIdentifier& identifier) override;
};
