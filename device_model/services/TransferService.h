#pragma once

#include "device_model/services/HartBaseLibraryInterfaces.h"
#include "device_model/services/ITransferService.h"
#include "runtime/LanguageSupport.h"

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ICommonServices;
class IHARTCommunication;
class IIdentificationService;
class IParameters;
class IVirtualMemory;

/// Holds what a transfer works with.
struct CUpDownLoadEnvironment
{
    const CHartBaseLibraryInterfaces& library;
    ICommonServices& services;
    IParameters& parameters;
    IHARTCommunication& communication;
    IIdentificationService& identification;
};

/// Does what uploads and downloads have in common.
class CTransferService : public ITransferService
{
public:
    void AddParameter(std::int32_t parameterId) override { m_parameterIds.push_back(parameterId); }
    void RemoveParameter(std::int32_t parameterId) override;
    void ClearParameters() override { m_parameterIds.clear(); }
    bool HasParameter(std::int32_t parameterId) const override;
    const std::vector<std::int32_t>& GetParameterIds() const override { return m_parameterIds; }
    void AddCommand(const CCommandIdentifier& identifier) override { m_commands.push_back(identifier); }
    void SetNameParameter(std::int32_t parameterId) override { m_nameId = parameterId; }
    std::u16string GetParameterNames() const override { return ListNames(m_parameterIds); }
    TransferResult PerformTransfer() final;
    void Cancel() override { m_isCancelRequested = true; }
    void ForgetCancel() override { m_isCancelRequested = false; }

protected:
    struct Texts
    {
        TextKey progress;
        /// The text has places for the parameter's name and id.
        TextKey failedParameter;
        /// The text has places for the command's name, its number, and the number of its transaction.
        std::u16string_view failedCommand;
        std::u16string_view logTitle;
    };

    CTransferService(const CUpDownLoadEnvironment& environment, const Texts& texts)
        : m_environment(environment), m_texts(texts)
    {
    }

    /// Does the transfer. The offline data set is the active one meanwhile.
    virtual TransferResult Transfer() = 0;
    /// Returns whether a cancelled transfer leaves everything as it was.
    virtual bool IsUndoneByCancel() const = 0;
    /// Tells the user what an incomplete transfer has done.
    virtual std::u16string DescribeIncomplete(TransferResult result) const = 0;

    // These return false when the device refuses.

    virtual bool TransferParameter(std::int32_t parameterId) = 0;
    virtual bool ExecuteCommand(const CCommandIdentifier& identifier) = 0;

    /// Transfers these parameters, and then sends the commands.
    TransferResult TransferParameters(const std::vector<std::int32_t>& parameterIds);
    /// Leaves out what comes with others. The shared optimizer also counts what windows have queued.
    std::vector<std::int32_t> SelectReads(const std::vector<std::int32_t>& parameterIds) const;
    void ReportProgress(std::int32_t percent);
    std::u16string ListNames(const std::vector<std::int32_t>& parameterIds) const;
    /// Returns why the transfer has failed.
    std::u16string GetReason() const;
    IVirtualMemory& GetOfflineDataSet() const;

    const CUpDownLoadEnvironment m_environment;
    std::vector<std::int32_t> m_parameterIds;
    std::optional<std::int32_t> m_nameId;

private:
    TransferResult IdentifyAndTransfer();
    bool TransferGuarded(std::int32_t parameterId);
    bool ExecuteGuarded(const CCommandIdentifier& identifier);
    void LogFailure(std::u16string_view details);

    const Texts m_texts;
    /// Tells why the last item wasn't transferred.
    std::vector<std::u16string> m_reasons;
    std::vector<CCommandIdentifier> m_commands;
    std::atomic<bool> m_isCancelRequested = false;
};
