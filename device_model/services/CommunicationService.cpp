#include "device_model/services/CommunicationService.h"

#include "device_model/CommandDataLayout.h"
#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/IOperations.h"
#include "device_model/services/ChangedValues.h"
#include "device_model/services/CommunicationRequest.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/HartAccess.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>
#include <optional>
#include <set>
#include <utility>

namespace {

std::optional<CCommandIdentifier> ParseCommandIdentifier(std::u16string_view xml)
{
    const Xml::Node element = GetXMLLoader().LoadFromString(xml).SelectSingleNode(u"/CommandIdentifier");
    if (!element)
        return std::nullopt;
    return CCommandIdentifier{
        .commandNumber = CConversions::to_byte(CXMLUtilities::GetNodeValue(element, u"./@commandNumber")),
        .transactionNumber = CConversions::to_byte(CXMLUtilities::GetNodeValue(element, u"./@commandTransaction")),
    };
}

/// Returns whether a write may carry the value. It may if the value was changed here, or was read lately. Another
/// master may have changed an older one.
bool IsKnown(const CPrimitiveParameter& parameter)
{
    return parameter.GetValueWrapper().GetOrigin() == ValueOrigin::Changed || parameter.HasCurrentDeviceValue();
}

/// Gives a variable another value until the end of the scope.
template <typename Value>
class CTemporaryValue
{
public:
    CTemporaryValue(Value& variable, Value value) : m_variable(variable), m_former(std::exchange(variable, value)) {}
    ~CTemporaryValue() { m_variable = m_former; }
    CTemporaryValue(const CTemporaryValue&) = delete;
    CTemporaryValue& operator=(const CTemporaryValue&) = delete;

private:
    Value& m_variable;
    const Value m_former;
};

} // namespace

CCommunicationService::CCommunicationService(const CHartBaseLibraryInterfaces& library, ICommonServices& services,
                                             IParameters& parameters, IOperations& operations)
    : m_library(library)
    , m_services(services)
    , m_parameters(parameters)
    , m_operations(operations)
    , m_selector(services)
    , m_assembler(services, parameters)
    , m_optimizer(parameters, m_selector, m_assembler.GetCommandStore())
{
}

bool CCommunicationService::ReadParameter(std::int32_t parameterId)
try {
    ReadUnknownMeanings(parameterId);
    const bool isRead =
        !IsReadable(parameterId) || ExecuteReadCommand(GetCommandIdentifierForParameterRead(parameterId));
    m_optimizer.UnmarkAsRead(parameterId);
    return isRead;
} catch (...) {
    const CBaseException error = CaptureCurrentException();
    ReportFailure(error, parameterId, u"Error reading parameter",
                  TextKey{u"COMMUNICATION_SERVICE_ERROR_READING_PARAM"});
    return false;
}

bool CCommunicationService::WriteParameter(std::int32_t parameterId, ReadBack readBack)
try {
    const CPrimitiveParameter& parameter = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId);
    if (!parameter.IsVisible() || !CanWrite(parameter.GetHandling()))
        return true;

    const bool isWritten = WriteOrTakeBack(parameterId);
    if (readBack == ReadBack::Dependents)
        ReadDependentParameters(parameterId);
    return isWritten;
} catch (...) {
    const CBaseException error = CaptureCurrentException();
    ReportFailure(error, parameterId, u"Error writing parameter", TextKey{u"ERROR_WRITING_PARAM"});
    return false;
}

bool CCommunicationService::WriteOrTakeBack(std::int32_t parameterId)
try {
    ReadUnknownValues(GetCommandIdentifierForParameterWrite(parameterId), parameterId);
    DemandMeaning(parameterId);
    DemandChoice(parameterId);
    DemandUnit(parameterId);
    const bool isWritten = ExecuteWriteCommand(GetCommandIdentifierForParameterWrite(parameterId));
    if (!isWritten)
        TakeBackChange(parameterId);
    return isWritten;
} catch (...) {
    TakeBackChange(parameterId);
    throw;
}

void CCommunicationService::TakeBackChange(std::int32_t parameterId)
{
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(parameterId);
    const bool isConfigured = memory.GetDataSetKind() == DataSetKind::Offline;
    if (isConfigured || parameter.GetValueWrapper().GetOrigin() == ValueOrigin::Device)
        return;

    parameter.GetValueWrapper().TakeBackChange();
    parameter.InvalidateValue();
    parameter.RunUpdaters();
    memory.Notify(UpdateCode::ValueRefreshed, parameterId);
    if (!m_library.hartAccess.IsConnected() || !m_selector.HasReadCommand(parameterId))
        return;
    try {
        const CChangedValues others(memory);
        ExecuteReadCommand(GetCommandIdentifierForParameterRead(parameterId));
    } catch (...) {
        LogCurrentException(u"");
    }
}

void CCommunicationService::HandleCommunicationRequest(const CommunicationRequest& request)
{
    switch (request.type) {
    case CommunicationRequest::Type::ReadParameter:
        ReadParameter(request.parameterId);
        return;
    case CommunicationRequest::Type::WriteParameter:
        WriteParameter(request.parameterId, ReadBack::Dependents);
        return;
    case CommunicationRequest::Type::ExecuteCommand:
        if (const auto identifier = ParseCommandIdentifier(request.commandIdentifier)) {
            ExecuteCommand(*identifier);
            return;
        }
    }
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Unknown request",
                                          u"CCommunicationService::HandleCommunicationRequest");
}

CCommandIdentifier CCommunicationService::GetCommandIdentifierForParameterRead(std::int32_t parameterId)
{
    return PrepareCommand(parameterId, TransferDirection::Read);
}

CCommandIdentifier CCommunicationService::GetCommandIdentifierForParameterWrite(std::int32_t parameterId)
{
    return PrepareCommand(parameterId, TransferDirection::Write);
}

bool CCommunicationService::ExecuteReadCommand(const CCommandIdentifier& identifier)
{
    const TransactionItems response = m_assembler.GetCommandStore().GetTransaction(identifier).response;
    ExecuteActions(response, &ParameterActions::preRead);
    if (!m_isReadingDependents)
        ReadUnitParameters(response);

    const bool isRead = ExecuteCommand(identifier).value == 0;
    ExecuteActions(response, &ParameterActions::postRead);
    return isRead;
}

bool CCommunicationService::ExecuteWriteCommand(const CCommandIdentifier& identifier)
{
    const TransactionItems request = m_assembler.GetCommandStore().GetTransaction(identifier).request;
    ExecuteActions(request, &ParameterActions::preWrite);
    if (!IsCarriedOut(identifier, ExecuteCommand(identifier)))
        return false;

    m_library.status.SetIsModifiedInDevice(true);
    ExecuteActions(request, &ParameterActions::postWrite);
    return true;
}

const CHARTResponseCode* CCommunicationService::FindResponseCode(const CCommandIdentifier& identifier,
                                                                 std::uint8_t code)
{
    const CCommand* command = m_assembler.GetCommandStore().GetCommand(identifier.commandNumber);
    return command ? command->FindResponseCode(identifier.transactionNumber, code) : nullptr;
}

void CCommunicationService::ApplyIndexValue(const CCommandIdentifier& identifier)
{
    const auto& index = identifier.index;
    const TransactionItems request = m_assembler.GetCommandStore().GetTransaction(identifier).request;
    const bool isSent = std::ranges::any_of(request, [&](const CTransactionItem& item) {
        return !item.constant && !item.IsIndexed() && item.parameterId == index.parameterId;
    });
    if (index.parameterId != 0 && isSent)
        SetIndexParameterValue(index);
}

bool CCommunicationService::IsReadable(std::int32_t parameterId) const
{
    const CPrimitiveParameter& parameter = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId);
    return parameter.IsVisible() && m_selector.HasReadCommand(parameterId) && CanRead(parameter.GetHandling());
}

void CCommunicationService::ReadDependentParameters(std::int32_t parameterId)
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    std::set<std::int32_t> dependents;
    for (const std::int32_t id : memory.GetPrimitiveParameter(parameterId).GetAttributes().dependentParameters) {
        const bool isEdited = memory.GetPrimitiveParameter(id).GetValueState() == ValueState::Edited;
        if (!isEdited && m_optimizer.IsReadRequired(id)) {
            m_optimizer.MarkAsRead(id);
            dependents.insert(id);
        }
    }

    const CTemporaryValue isReadingDependents(m_isReadingDependents, true);
    for (const std::int32_t id : dependents)
        ReadParameter(id);
}

void CCommunicationService::ReadUnknownMeanings(std::int32_t parameterId)
{
    const CPrimitiveParameter& parameter = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId);
    // If the device refuses, the user sees that the value isn't available. A message at each read would only annoy him.
    std::vector<std::u16string> refusals;
    const CTemporaryValue failures(m_failures, &refusals);
    for (const std::int32_t id : parameter.FindUnknownMeanings()) {
        if (id != parameter.GetAttributes().unitParameter) // The unit is read with each value.
            ReadParameter(id);
    }
}

void CCommunicationService::ReadUnitParameters(TransactionItems response)
{
    const auto isPlain = [](const CTransactionItem& item) { return !item.constant && !item.IsIndexed(); };
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    std::set<std::int32_t> units;
    for (const CTransactionItem& item : response) {
        if (isPlain(item))
            units.insert(memory.GetPrimitiveParameter(item.parameterId).GetAttributes().unitParameter);
    }
    units.erase(0);
    for (const CTransactionItem& item : response) {
        if (isPlain(item))
            units.erase(item.parameterId);
    }

    for (const std::int32_t id : units)
        ReadParameter(id);
}

void CCommunicationService::ReadUnknownValues(const CCommandIdentifier& writeCommand, std::int32_t writtenId)
{
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    // A download must write the configured values.
    if (memory.GetDataSetKind() == DataSetKind::Offline)
        return;
    if (!m_library.hartAccess.IsConnected())
        memory.ForgetDeviceValues();
    const auto unknown = FindUnknownValues(writeCommand, writtenId);
    if (unknown.empty())
        return;

    const CChangedValues changedValues(memory, writtenId);
    for (const std::int32_t id : unknown) {
        const CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(id);
        // One read may have brought several of them.
        if (!IsKnown(parameter))
            ExecuteReadCommand(GetCommandIdentifierForParameterRead(id));
        if (!IsKnown(parameter))
            throw CBaseException(ErrorCode::InformationNotAvailable, m_services.GetNameLookup().GetNameForID(id));
    }
}

void CCommunicationService::DemandMeaning(std::int32_t writtenId)
{
    const CPrimitiveParameter& written = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(writtenId);
    if (!written.FindUnknownMeanings().empty())
        RefuseEntry(Format(GetLanguageText(TextKey{u"VALUE_NOT_UNDERSTOOD"}), GetLanguageText(written.GetLabelKey())));
}

void CCommunicationService::DemandChoice(std::int32_t writtenId)
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    const CPrimitiveParameter& written = memory.GetPrimitiveParameter(writtenId);
    const std::int32_t choiceId = written.GetAttributes().choiceParameter;
    if (choiceId == 0 || memory.GetDataSetKind() == DataSetKind::Offline)
        return;
    const CPrimitiveParameter& choice = memory.GetPrimitiveParameter(choiceId);
    if (IsKnown(choice))
        return;
    RefuseEntry(Format(GetLanguageText(TextKey{u"VALUE_NEEDS_CHOICE"}), GetLanguageText(written.GetLabelKey()),
                       GetLanguageText(choice.GetLabelKey())));
}

void CCommunicationService::DemandUnit(std::int32_t writtenId)
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    const CPrimitiveParameter& written = memory.GetPrimitiveParameter(writtenId);
    const bool isEntered = written.GetValueWrapper().GetOrigin() == ValueOrigin::Changed;
    if (memory.GetDataSetKind() == DataSetKind::Online && isEntered && !written.IsInEnteredUnit())
        RefuseEntry(Format(GetLanguageText(TextKey{u"VALUE_IN_FORMER_UNIT"}), GetLanguageText(written.GetLabelKey()),
                           written.GetUnit()));
}

void CCommunicationService::RefuseEntry(const Text& reason)
{
    TellUser(reason);
    throw CBaseException(); // The user has been told.
}

std::vector<std::int32_t> CCommunicationService::FindUnknownValues(const CCommandIdentifier& writeCommand,
                                                                   std::int32_t writtenId)
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    std::vector<std::int32_t> unknown;
    for (const CTransactionItem& item : m_assembler.GetCommandStore().GetTransaction(writeCommand).request) {
        const CPrimitiveParameter* parameter = FindItemParameter(memory, item);
        if (!parameter)
            continue;
        const std::int32_t id = parameter->GetId();
        const bool isChosen = id == writtenId || id == writeCommand.index.parameterId ||
                              std::ranges::count(writeCommand.writePresets, id, &ParameterPreset::parameterId) != 0;
        if (!isChosen && m_selector.HasReadCommand(id) && !IsKnown(*parameter))
            unknown.push_back(id);
    }
    return unknown;
}

CCommandIdentifier CCommunicationService::PrepareCommand(std::int32_t parameterId, TransferDirection direction)
{
    const bool isRead = direction == TransferDirection::Read;
    const CCommandIdentifier& identifier = m_selector.GetCommandIdentifierForParameter(parameterId, direction);
    ApplyIndexValue(identifier);
    for (const ParameterPreset preset : isRead ? identifier.readPresets : identifier.writePresets)
        SetIndexParameterValue(preset);
    return identifier;
}

void CCommunicationService::SetIndexParameterValue(ParameterPreset preset)
{
    CPrimitiveParameter& parameter = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(preset.parameterId);
    parameter.GetValueWrapper().SetNumber(preset.value);
    parameter.GetValueWrapper().CommitEdit();
}

bool CCommunicationService::IsCarriedOut(const CCommandIdentifier& identifier, CDataExchangeStatus status)
{
    if (status.kind == CDataExchangeStatus::Kind::CommunicationStatus)
        return status.value == 0;
    const CHARTResponseCode* code = FindResponseCode(identifier, status.value);
    return status.value == 0 || (code && IsWarning(code->type));
}

void CCommunicationService::ExecuteActions(TransactionItems items, Action action)
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    for (const CTransactionItem& item : items) {
        const CPrimitiveParameter* parameter = FindItemParameter(memory, item);
        const std::int32_t methodId = parameter ? parameter->GetAttributes().actions.*action : 0;
        if (methodId != 0)
            ExecuteAction(methodId, action);
    }
}

void CCommunicationService::ExecuteAction(std::int32_t methodId, Action action)
try {
    m_operations.ExecuteMethod(methodId, {});
} catch (...) {
    const SourceLocation here(u"CCommunicationService::ExecuteAction");
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Error executing action",
                                          CaptureCurrentException(here).GetErrorText());
    throw action == &ParameterActions::preRead ? CBaseException(here, u"Error executing action", Text())
                                               : CBaseException();
}

bool CCommunicationService::CollectFailure(const Text& reason)
{
    if (m_failures)
        m_failures->push_back(reason.ToString());
    return m_failures != nullptr;
}

void CCommunicationService::TellUser(const Text& message)
{
    if (!CollectFailure(message))
        m_library.notification.SignalError(message);
}

void CCommunicationService::ReportLostAnswer(const Text& message)
{
    if (!m_areLostAnswersLeftToCaller)
        TellUser(message);
}

void CCommunicationService::ReportFailure(const CBaseException& error, std::int32_t parameterId,
                                          std::u16string_view message, std::u16string_view textKey)
{
    if (!error.HasError())
        return;

    const CParameterBase* parameter = m_parameters.GetActiveVirtualMemory().FindParameter(parameterId);
    const std::u16string text =
        parameter ? Format(GetLanguageText(textKey), GetLanguageText(parameter->GetLabelKey()))
                  : Format(GetLanguageText(TextKey{u"COMMUNICATION_SERVICE_PARAM_NOT_EXIST"}), parameterId);
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, message, text + error.FormatText(u" %m %d"));
    ReportLostAnswer(text);
    m_optimizer.Reset();
    throw error;
}
