#pragma once

#include "device_model/services/HartBaseLibraryInterfaces.h"
#include "device_model/services/ITransferService.h"
#include "runtime/LanguageSupport.h"

#include <atomic>
#include <cstdint>
#include <string_view>
#include <vector>

class ICommonServices;
class ICommandBasedCommunication;
class IIdentificationService;
class IParameters;
class IVirtualMemory;

/// What a transfer works with.
struct CUpDownLoadEnvironment
{
    const CHartBaseLibraryInterfaces& library;
    ICommonServices& services;
    IParameters& parameters;
    ICommandBasedCommunication& communication;
    IIdentificationService& identification;
};

/// What both directions have in common.
class CTransferService : public ITransferService
{
public:
    void AddParameter(std::int32_t parameterId) override { m_parameterIds.push_back(parameterId); }
    void RemoveParameter(std::int32_t parameterId) override;
    void ClearParameters() override { m_parameterIds.clear(); }
    bool HasParameter(std::int32_t parameterId) const override;
    const std::vector<std::int32_t>& GetParameterIds() const override { return m_parameterIds; }
    void AddCommand(const CCommandIdentifier& identifier) override { m_commands.push_back(identifier); }
    TransferResult PerformTransfer() final;
    void Cancel() override { m_isCancelRequested = true; }
    void ForgetCancel() override { m_isCancelRequested = false; }

protected:
    struct Texts
    {
        TextKey progress;
        /// Takes the name of the parameter and its id.
        TextKey failedParameter;
        /// Takes the name of the command, its number and that of its transaction.
        std::u16string_view failedCommand;
        std::u16string_view logTitle;
    };

    CTransferService(const CUpDownLoadEnvironment& environment, const Texts& texts)
        : m_environment(environment), m_texts(texts)
    {
    }

    /// Runs with the offline data set as the active one.
    virtual TransferResult Transfer() = 0;
    /// Whether a cancelled transfer leaves everything as it was.
    virtual bool IsUndoneByCancel() const = 0;

    // These return false when the device refuses.

    virtual bool TransferParameter(std::int32_t parameterId) = 0;
    virtual bool ExecuteCommand(const CCommandIdentifier& identifier) = 0;

    /// Also executes the commands.
    TransferResult TransferParameters(const std::vector<std::int32_t>& parameterIds);
    void ReportProgress(std::int32_t percent);
    IVirtualMemory& GetOfflineDataSet() const;

    const CUpDownLoadEnvironment m_environment;
    std::vector<std::int32_t> m_parameterIds;

private:
    TransferResult IdentifyAndTransfer();
    bool TransferGuarded(std::int32_t parameterId);
    bool ExecuteGuarded(const CCommandIdentifier& identifier);
    void LogFailure(std::u16string_view details);

    const Texts m_texts;
    std::vector<CCommandIdentifier> m_commands;
    std::atomic<bool> m_isCancelRequested = false;
};
