#pragma once

#include "device_model/services/CommunicationService.h"
#include "device_model/services/IIdentificationService.h"
#include "runtime/Logger.h"
#include "runtime/UserDialog.h"

#include <atomic>
#include <chrono>
#include <string>
#include <string_view>

/// Exchanges HART commands with the positioner.
class CHARTCommunicationService final : public CCommunicationService
{
public:
    CHARTCommunicationService(const CHartBaseLibraryInterfaces& library, ICommonServices& services,
                              IParameters& parameters, IOperations& operations, IIdentificationService& identification);

    CDataExchangeStatus ExecuteCommand(const CCommandIdentifier& identifier) override;
    HartResponse ExecuteCommandWithResponse(const CCommandIdentifier& identifier) override;

    void SetMethodMode(bool isOn) override { m_isMethodMode = isOn; }
    void SetAutoMoreStatus(bool isOn) override { m_isAutoMoreStatus = isOn; }
    bool GetAutoMoreStatus() const override { return m_isAutoMoreStatus; }

private:
    CDataExchangeStatus ExchangeUntilNotBusy(const CCommandIdentifier& identifier);
    CDataExchangeStatus Exchange(const CCommandIdentifier& identifier);
    void CheckDevice() override;
    std::vector<std::uint8_t> BuildRequest(const CCommandIdentifier& identifier);
    HartResponse Send(std::uint8_t command, std::span<const std::uint8_t> request,
                      std::chrono::milliseconds ownershipTimeout);
    void StoreResponse(const CCommandIdentifier& identifier, std::span<const std::uint8_t> data);
    /// Marks the values that the command should have brought as no longer valid.
    void InvalidateResponse(const CCommandIdentifier& identifier);

    /// Failures in here are only logged, since the command itself has succeeded.
    void AnalyseDataExchangeStatus(CDataExchangeStatus status, const CCommandIdentifier& identifier) noexcept;
    void EvaluateResponseCode(std::uint8_t value, const CCommandIdentifier& identifier);
    void ShowResponseCodeMessage(ResponseCodeType type, std::u16string_view message, const Text& description);

    /// Tells the user, unless a method is running. Methods report their errors themselves.
    void ReportError(const Text& message);
    void Log(LogLevel level, std::u16string_view message, std::u16string_view details = {});

    IIdentificationService& m_identification;
    CUserDialog m_userDialog;
    std::atomic<bool> m_isMethodMode = false;
    std::atomic<bool> m_isAutoMoreStatus = true;
};
