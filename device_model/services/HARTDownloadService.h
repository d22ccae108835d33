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
    /// Reads an unknown value. Those that come with it are taken over, too.
    bool TakeOverFromDevice(std::int32_t parameterId);
    /// Names the values that the device has kept, unless it has none either.
    void ReportKeptValues() const;

    /// Nobody has entered these values or read them from a device, so the device keeps its own.
    std::vector<std::int32_t> m_unknownIds;
};
