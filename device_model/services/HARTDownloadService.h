#pragma once

#include "device_model/services/TransferService.h"

#include <set>
#include <string>
#include <vector>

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
    std::u16string DescribeFailure() const override;
    std::u16string GetReason() const;
    bool TransferParameter(std::int32_t parameterId) override;
    bool ExecuteCommand(const CCommandIdentifier& identifier) override;

    /// Holds the parameters that the device has taken. One command often carries several.
    std::set<std::int32_t> m_written;
    /// Tells why the last parameter wasn't written.
    std::vector<std::u16string> m_reasons;
};
