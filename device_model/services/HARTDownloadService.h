#pragma once

#include "device_model/services/TransferService.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

/// Writes parameters of the offline data set to the device. Those that nobody has entered or read stay as they are
/// there, and the data set takes them over.
class CHARTDownloadService final : public CTransferService
{
public:
    explicit CHARTDownloadService(const CUpDownLoadEnvironment& environment);

    bool PrepareTransfer() override;
    /// Leaves out the values that the last download didn't write, because nobody knew them.
    std::u16string GetParameterNames() const override { return ListNames(GetConfiguredIds()); }
    bool HasTakenOverValues() const override { return !ListKeptValues().empty(); }

private:
    TransferResult Transfer() override;
    /// After a cancel, the device keeps the values that were already written. So the instance must still store that it
    /// has modified the device.
    bool IsUndoneByCancel() const override { return false; }
    std::u16string DescribeIncomplete(TransferResult result) const override;
    bool TransferParameter(std::int32_t parameterId) override;
    bool ExecuteCommand(const CCommandIdentifier& identifier) override;
    /// Reads the name that the download replaces, if any.
    void ReadFormerName();
    /// Lists what must be read, and then what must be written.
    std::vector<std::int32_t> ListTransfers();
    bool WriteConfiguredValue(std::int32_t parameterId);
    /// Reads an unknown value. Those that come with it are taken over, too.
    bool TakeOverFromDevice(std::int32_t parameterId);
    /// Names the values that the device has kept, each on a new line, unless it has none either.
    std::u16string ListKeptValues() const;
    void ReportKeptValues() const;
    /// Returns an empty text when the device had the same name before, or none.
    std::u16string DescribeFormerName() const;
    bool IsUnknown(std::int32_t parameterId) const;
    std::vector<std::int32_t> GetConfiguredIds() const;

    /// Nobody has entered these values or read them from a device, so the device keeps its own.
    std::vector<std::int32_t> m_unknownIds;
    /// This has no value when the device has answered, but not told its name.
    std::optional<std::u16string> m_formerName;
    /// Holds the parameters that the device has taken. One command often carries several.
    std::set<std::int32_t> m_written;
};
