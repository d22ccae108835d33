#include "device_model/services/HARTCommunicationService.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/services/HartConnection.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "platform/text/Format.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XmlBuilder.h"

using namespace std::chrono_literals;

namespace {

/// Command numbers above 255 are sent with this command, in front of the data.
constexpr std::uint8_t extendedCommand = 31;
constexpr std::size_t extendedNumberSize = 2;

constexpr std::int32_t deviceStatusParameter = 0;
constexpr std::uint8_t moreStatusAvailable = 0x10;

/// While this exists, the user interfaces show that the device is being asked.
class CCommunicatingState
{
public:
    explicit CCommunicatingState(IDTMStatus& status) : m_status(status) { m_status.SetIsCommunicating(true); }
    ~CCommunicatingState() { m_status.SetIsCommunicating(false); }
    CCommunicatingState(const CCommunicatingState&) = delete;
    CCommunicatingState& operator=(const CCommunicatingState&) = delete;

private:
    IDTMStatus& m_status;
};

bool IsExtended(const CCommandIdentifier& identifier)
{
    return identifier.commandNumber > 0xFF;
}

} // namespace

CHARTCommunicationService::CHARTCommunicationService(const CHartBaseLibraryInterfaces& library,
                                                     ICommonServices& services, IParameters& parameters,
                                                     IOperations& operations, IIdentificationService& identification)
    : CCommunicationService(library, services, parameters, operations)
    , m_identification(identification)
    , m_userDialog(library.container)
{
}

CDataExchangeStatus CHARTCommunicationService::ExecuteCommand(const CCommandIdentifier& identifier)
{
    if (GetLogger().IsWritten(LogLevel::Trace))
        Log(LogLevel::Trace, Format(u"Command execution started with Command number: %d, Transaction number: %d",
                                    identifier.commandNumber, identifier.transactionNumber));
    const CDataExchangeStatus status = ExchangeUntilNotBusy(identifier);
    AnalyseDataExchangeStatus(status, identifier);
    return status;
}

HartResponse CHARTCommunicationService::ExecuteCommandWithResponse(const CCommandIdentifier& identifier)
try {
    const CCommunicatingState communicating(m_library.status);
    const HartResponse response = Send(static_cast<std::uint8_t>(identifier.commandNumber),
                                       GetCommandAssembler().AssembleRequest(identifier), 5s);
    if (response.status.value == 0 && !response.data.empty())
        GetCommandAssembler().DisassembleResponse(identifier, response.data, &GetOptimizer());
    return response;
} catch (...) {
    const SourceLocation here(u"CHARTCommunicationService::ExecuteCommandWithResponse");
    const CBaseException error = CaptureCurrentException(here);
    if (GetLogger().IsWritten(LogLevel::Error))
        Log(LogLevel::Error, u"Error reading from device.",
            Format(u"Error during execution of command number %d transaction %d", identifier.commandNumber,
                   identifier.transactionNumber));
    Log(LogLevel::Error, u"Error during communication with synchronizer!", error.FormatText(u"%s %m %d"));
    GetOptimizer().Reset();
    throw CBaseException(here, u"Error during communication with synchronizer!", Text());
}

CDataExchangeStatus CHARTCommunicationService::ExchangeUntilNotBusy(const CCommandIdentifier& identifier)
{
    const CCommunicatingState communicating(m_library.status);
    const auto [command, transaction] = std::pair(identifier.commandNumber, identifier.transactionNumber);

    CDataExchangeStatus status = Exchange(identifier);
    int repetitions = 0;
    for (; status.IsBusy() && repetitions < MaximumRepetitions; ++repetitions) {
        Log(LogLevel::Warning,
            Format(u"HART Command %d, Transaction %d failed because the device is busy. Retry to communicate.", command,
                   transaction));
        GetClock().Sleep(RepetitionDelay);
        status = Exchange(identifier);
    }

    if (status.IsBusy()) {
        InvalidateResponse(identifier);
        const std::u16string message =
            Format(GetLanguageText(TextKey{u"COMMUNICATION_HART_RETRIES_EXCEEDED"}), command, transaction);
        ReportError(message);
        Log(LogLevel::Error, message);
    } else if (repetitions > 0 && status.IsSuccess()) {
        Log(LogLevel::Warning,
            Format(u"HART Command %d, Transaction %d: Retry of communication successful.", command, transaction));
    }
    return status;
}

CDataExchangeStatus CHARTCommunicationService::Exchange(const CCommandIdentifier& identifier)
try {
    CheckDevice();
    const std::uint8_t command =
        IsExtended(identifier) ? extendedCommand : static_cast<std::uint8_t>(identifier.commandNumber);
    const auto [status, data] = Send(command, BuildRequest(identifier), 10s);
    if (status.value == 0)
        StoreResponse(identifier, data);
    else if (!status.IsBusy()) // The command is repeated, and open pages would flicker meanwhile.
        InvalidateResponse(identifier);
    return status;
} catch (...) {
    const SourceLocation here(u"CHARTCommunicationService::ExecuteCommand");
    LogCurrentException(u"", here);
    CBaseException error = CaptureCurrentException(here);
    GetOptimizer().Reset();
    if (!m_isMethodMode)
        ReportLostAnswer(GetLanguageText(TextKey{u"COMMUNICATION_SERVICE_ERROR_COMM_SYNC"}));
    InvalidateResponse(identifier);
    throw error;
}

void CHARTCommunicationService::CheckDevice()
{
    if (m_identification.IsDeviceKept())
        return;
    const std::u16string reason = m_identification.GetIdentificationError();
    LeaveToCaller(reason);
    throw CBaseException(reason, Text());
}

std::vector<std::uint8_t> CHARTCommunicationService::BuildRequest(const CCommandIdentifier& identifier)
{
    ApplyIndexValue(identifier);
    std::vector<std::uint8_t> request = GetCommandAssembler().AssembleRequest(identifier);
    if (IsExtended(identifier)) {
        const auto number = static_cast<std::uint16_t>(identifier.commandNumber);
        request.insert(request.begin(), {static_cast<std::uint8_t>(number >> 8), static_cast<std::uint8_t>(number)});
    }
    return request;
}

HartResponse CHARTCommunicationService::Send(std::uint8_t command, std::span<const std::uint8_t> request,
                                             std::chrono::milliseconds ownershipTimeout)
{
    const HartResponse response = [&] {
        const CAutoHARTAccessRelease ownership(m_library.hartAccess, ownershipTimeout);
        try {
            return m_library.hartAccess.DataExchange(command, request);
        } catch (...) {
            m_identification.NoteLostAnswer();
            throw;
        }
    }();

    const auto& status = response.status;
    if (status.IsAnswerLost())
        m_identification.NoteLostAnswer();
    else
        m_identification.NoteAnswer(status.deviceStatus);
    if (GetLogger().IsWritten(LogLevel::Trace)) {
        const bool isResponse = status.kind == CDataExchangeStatus::Kind::CommandResponse;
        Log(LogLevel::Trace, Format(u"HART command %d", command),
            Format(u"%s%s, %s: %d, Device Status: %d, Raw data received from device: %s",
                   request.empty() ? u"No data sent to the device" : u"Raw Data Sent to the device: ",
                   CConversions::bytes_to_hex_string(request), isResponse ? u"Response Code" : u"Communication Status",
                   status.value, status.deviceStatus, CConversions::bytes_to_hex_string(response.data)));
    }
    if (!status.IsAnswerLost())
        m_parameters.GetActiveVirtualMemory().SetParameterRawValue(deviceStatusParameter, {&status.deviceStatus, 1});
    return response;
}

void CHARTCommunicationService::StoreResponse(const CCommandIdentifier& identifier, std::span<const std::uint8_t> data)
{
    if (IsExtended(identifier) && data.size() >= extendedNumberSize)
        data = data.subspan(extendedNumberSize);

    const std::size_t expected = GetCommandAssembler().GetResponseLength(identifier);
    if (data.size() != expected)
        Log(LogLevel::Warning, u"Retrieved data length does not equal the expected data length:",
            Format(u"Expected data length:%d, actual data length: %d, response:%s", expected, data.size(),
                   CConversions::bytes_to_hex_string(data)));
    if (data.size() < expected)
        throw CBaseException(u"Length of data received from device does not match the expected data length", Text());

    // The index may have changed while the device was asked.
    ApplyIndexValue(identifier);
    GetCommandAssembler().DisassembleResponse(identifier, data, &GetOptimizer());
}

void CHARTCommunicationService::InvalidateResponse(const CCommandIdentifier& identifier)
{
    GetCommandAssembler().InvalidateResponseParameters(identifier);
    m_parameters.GetActiveVirtualMemory().RunUpdaters();
}

void CHARTCommunicationService::AnalyseDataExchangeStatus(CDataExchangeStatus status,
                                                          const CCommandIdentifier& identifier) noexcept
try {
    const bool hasMoreStatus = !status.IsAnswerLost() && (status.deviceStatus & moreStatusAvailable) != 0;
    const bool isMoreStatus = identifier.commandNumber == ReadAdditionalStatus.commandNumber;
    if (hasMoreStatus && !isMoreStatus && m_isAutoMoreStatus &&
        GetCommandAssembler().GetCommandStore().GetCommand(ReadAdditionalStatus.commandNumber))
        ExecuteCommand(ReadAdditionalStatus);

    if (status.kind == CDataExchangeStatus::Kind::CommandResponse && !m_isMethodMode)
        EvaluateResponseCode(status.value, identifier);
    else if (status.IsAnswerLost()) {
        LeaveToCaller(GetLanguageText(TextKey{u"COMMUNICATION_SERVICE_ERROR_COMM_SYNC"}));
        m_library.controls.NotifyAllControls(UpdateCode::CommunicationError, Format(u"%u", status.value));
    }
} catch (...) {
    LogCurrentException(u"");
}

void CHARTCommunicationService::EvaluateResponseCode(std::uint8_t value, const CCommandIdentifier& identifier)
{
    const auto [command, transaction] = std::pair(identifier.commandNumber, identifier.transactionNumber);
    const CHARTResponseCode* code = FindResponseCode(identifier, value);
    if (!code) {
        Log(LogLevel::Warning, u"Unknown response code received",
            Format(u"No response code defined for Command %d Transaction %d. Command response was: %d", command,
                   transaction, value));
        return;
    }

    const Text description = GetLanguageText(code->description);
    CXmlBuilder note;
    note.AddElement(u"ResponseCodeInfo");
    note.SetAttribute(u"commandNumber", command);
    note.SetAttribute(u"commandTransaction", transaction);
    note.SetAttribute(u"responseCode", value);
    note.SetAttribute(u"responseCodeType", static_cast<std::int32_t>(code->type));
    note.SetAttribute(u"responseCodeDescription", description);
    note.SetAttribute(u"responseCodeHelp", u"");
    m_library.controls.NotifyAllControls(UpdateCode::ResponseCode, note.GetXml());

    if (value == 0)
        return;
    const std::u16string message = Format(GetLanguageText(TextKey{u"HART_COMMUNICATION_SERVICE_RESPONSE_CODE_MESSAGE"}),
                                          command, transaction, value, description);
    if (!CDataExchangeStatus{.value = value}.IsBusy())
        ShowResponseCodeMessage(code->type, message, description);
    Log(LogLevel::Trace, message);
}

void CHARTCommunicationService::ShowResponseCodeMessage(ResponseCodeType type, std::u16string_view message,
                                                        const Text& description)
{
    if (type == ResponseCodeType::Success || type == ResponseCodeType::DataEntryWarning)
        return;
    const bool isWarning = type == ResponseCodeType::MiscellaneousWarning;
    if (!isWarning && LeaveToCaller(description))
        return;
    m_userDialog.ShowDialog(isWarning ? Fdt::MessageType::Information : Fdt::MessageType::Stop,
                            GetLanguageText(TextKey{u"RESPONSE_CODE"}), message);
}

void CHARTCommunicationService::ReportError(const Text& message)
{
    if (!m_isMethodMode)
        TellUser(message);
}

void CHARTCommunicationService::Log(LogLevel level, std::u16string_view message, std::u16string_view details)
{
    m_services.GetDeviceModelLogger().Log(level, message, details);
}
