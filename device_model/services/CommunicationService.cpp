#include "device_model/services/CommunicationService.h"

#include "device_model/CommandDataLayout.h"
#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/IOperations.h"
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

/// Call it when the device has taken these changes. Numbers from before aren't in a new unit, for example, even if the
/// device has just repeated them in its answer.
void ForgetMisunderstoodValues(IVirtualMemory& memory, const std::vector<CWriteOrder::Change>& changes)
{
    for (const std::int32_t id : memory.GetReadableParameterIds()) {
        CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(id);
        const bool isExplained = std::ranges::any_of(
            changes, [&](const CWriteOrder::Change& change) { return parameter.IsExplainedBy(change.parameterId); });
        if (!isExplained || std::ranges::count(changes, id, &CWriteOrder::Change::parameterId) > 0)
            continue;
        parameter.ForgetValue();
        memory.Notify(UpdateCode::ValueRefreshed, id);
    }
}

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

template <typename Work>
bool CCommunicationService::WriteGuarded(std::int32_t parameterId, ReadBack readBack, Work write)
try {
    const CPrimitiveParameter& parameter = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId);
    if (!parameter.IsVisible() || !CanWrite(parameter.GetHandling()))
        return true;

    const bool isWritten = write();
    if (readBack == ReadBack::Dependents)
        ReadDependentParameters(parameterId);
    return isWritten;
} catch (...) {
    const CBaseException error = CaptureCurrentException();
    ReportFailure(error, parameterId, u"Error writing parameter", TextKey{u"ERROR_WRITING_PARAM"});
    return false;
}

bool CCommunicationService::WriteParameter(std::int32_t parameterId, ReadBack readBack)
{
    return WriteGuarded(parameterId, readBack, [&] { return WriteCurrentValue(parameterId); });
}

bool CCommunicationService::WriteChange(CWriteOrder& order, std::int32_t parameterId, ReadBack readBack)
{
    return WriteGuarded(parameterId, readBack, [&] { return WriteOrdered(order, parameterId); });
}

bool CCommunicationService::WriteCurrentValue(std::int32_t parameterId)
{
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    // A download must write the configured values, whatever the device has.
    if (memory.GetDataSetKind() == DataSetKind::Offline)
        return ExecuteWriteCommand(GetCommandIdentifierForParameterWrite(parameterId));
    CWriteOrder order(memory, parameterId);
    return WriteOrdered(order, parameterId);
}

bool CCommunicationService::WriteOrdered(CWriteOrder& order, std::int32_t parameterId)
{
    const CWriteOrder::Change* const change = order.Find(parameterId);
    // The command of another change may have carried it.
    if (!change || change->isWritten)
        return change != nullptr;
    ReadOtherValues(order, GetCommandIdentifierForParameterWrite(parameterId));
    // The changes count as sent soon. The device may also report a restart, which can be an obstacle.
    CheckDevice();
    if (const std::u16string obstacle = FindObstacle(order, *change); !obstacle.empty()) {
        TellUser(obstacle);
        throw CBaseException(); // The user has been told.
    }
    return SendChanges(order, GetCommandIdentifierForParameterWrite(parameterId));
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
    return IsCarriedOut(identifier, Write(identifier));
}

CDataExchangeStatus CCommunicationService::Write(const CCommandIdentifier& identifier)
{
    const TransactionItems request = m_assembler.GetCommandStore().GetTransaction(identifier).request;
    ExecuteActions(request, &ParameterActions::preWrite);
    const CDataExchangeStatus status = ExecuteCommand(identifier);
    if (IsCarriedOut(identifier, status)) {
        m_library.status.SetIsModifiedInDevice(true);
        ExecuteActions(request, &ParameterActions::postWrite);
    }
    return status;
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
        const bool isEdited = !memory.GetPrimitiveParameter(id).GetValueWrapper().IsEditUnchanged();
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

std::vector<std::int32_t> CCommunicationService::FindCarriedParameters(const CCommandIdentifier& writeCommand)
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    std::vector<std::int32_t> carried;
    for (const CTransactionItem& item : m_assembler.GetCommandStore().GetTransaction(writeCommand).request) {
        const CPrimitiveParameter* const parameter = FindItemParameter(memory, item);
        const std::int32_t id = parameter ? parameter->GetId() : 0;
        const bool isPreset = id == writeCommand.index.parameterId ||
                              std::ranges::count(writeCommand.writePresets, id, &ParameterPreset::parameterId) != 0;
        if (parameter && !isPreset)
            carried.push_back(id);
    }
    return carried;
}

void CCommunicationService::ReadOtherValues(CWriteOrder& order, const CCommandIdentifier& writeCommand)
{
    for (const std::int32_t id : FindCarriedParameters(writeCommand)) {
        // One read may bring several of them.
        if (order.Find(id) || order.HasRead(id) || !m_selector.HasReadCommand(id))
            continue;
        if (!ExecuteReadCommand(GetCommandIdentifierForParameterRead(id)))
            throw CBaseException(ErrorCode::InformationNotAvailable, m_services.GetNameLookup().GetNameForID(id));
        order.MarkAsRead(m_optimizer.GetCommandParameters(id));
    }
}

std::u16string CCommunicationService::FindObstacle(CWriteOrder& order, const CWriteOrder::Change& change) const
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    const CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(change.parameterId);
    if (!parameter.FindUnknownMeanings().empty())
        return Format(GetLanguageText(TextKey{u"VALUE_NOT_UNDERSTOOD"}), GetLanguageText(parameter.GetLabelKey()));
    const std::int32_t choiceId = parameter.GetAttributes().choiceParameter;
    if (choiceId != 0 && !order.Find(choiceId)) {
        const CPrimitiveParameter& choice = memory.GetPrimitiveParameter(choiceId);
        if (!choice.HasCurrentDeviceValue())
            return Format(GetLanguageText(TextKey{u"VALUE_NEEDS_CHOICE"}), GetLanguageText(parameter.GetLabelKey()),
                          GetLanguageText(choice.GetLabelKey()));
    }
    if (change.unit && change.unit != parameter.GetUnitCode(ImageView::Stored))
        return Format(GetLanguageText(TextKey{u"VALUE_IN_FORMER_UNIT"}), GetLanguageText(parameter.GetLabelKey()),
                      parameter.GetUnit(ImageView::Stored));
    return {};
}

bool CCommunicationService::SendChanges(CWriteOrder& order, const CCommandIdentifier& writeCommand)
{
    std::vector<CWriteOrder::Change> changes;
    for (const std::int32_t id : FindCarriedParameters(writeCommand)) {
        CWriteOrder::Change* const change = order.Find(id);
        if (!change || !FindObstacle(order, *change).empty())
            continue; // It is refused when its own turn comes.
        change->isSent = true;
        changes.push_back(*change);
    }
    const CSentChanges sent(m_assembler, changes);
    const CDataExchangeStatus status = Write(writeCommand);
    const bool isWritten = IsCarriedOut(writeCommand, status);
    for (const CWriteOrder::Change& sentChange : changes) {
        CWriteOrder::Change& change = *order.Find(sentChange.parameterId);
        change.isWritten |= isWritten;
        change.isDelayed = status.IsDelayed();
    }
    if (isWritten)
        StoreAccepted(changes, writeCommand);
    return isWritten;
}

void CCommunicationService::StoreAccepted(const std::vector<CWriteOrder::Change>& changes,
                                          const CCommandIdentifier& writeCommand)
{
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    const TransactionItems response = m_assembler.GetCommandStore().GetTransaction(writeCommand).response;
    for (const CWriteOrder::Change& change : changes) {
        const std::int32_t id = change.parameterId;
        const bool isAnswered = std::ranges::any_of(response, [&](const CTransactionItem& item) {
            const CPrimitiveParameter* const parameter = FindItemParameter(memory, item);
            return parameter && parameter->GetId() == id;
        });
        if (!isAnswered)
            memory.SetParameterRawValue(id, change.value);
        else if (CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(id); !parameter.IsValueValid())
            parameter.GetValueWrapper().Forget(); // With a warning, the device may have taken a similar value.
    }
    ForgetMisunderstoodValues(memory, changes);
}

CCommandIdentifier CCommunicationService::PrepareCommand(std::int32_t parameterId, TransferDirection direction)
try {
    const bool isRead = direction == TransferDirection::Read;
    const CCommandIdentifier& identifier = m_selector.GetCommandIdentifierForParameter(parameterId, direction);
    ApplyIndexValue(identifier);
    for (const ParameterPreset preset : isRead ? identifier.readPresets : identifier.writePresets)
        SetIndexParameterValue(preset);
    return identifier;
} catch (...) {
    m_services.GetDeviceModelLogger().Log(LogLevel::Error,
                                          direction == TransferDirection::Read
                                              ? u"Can't find an identifier to read parameter:"
                                              : u"Can't find an identifier to write parameter:",
                                          m_services.GetNameLookup().GetNameForID(parameterId));
    throw;
}

void CCommunicationService::SetIndexParameterValue(ParameterPreset preset)
{
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    memory.GetPrimitiveParameter(preset.parameterId).GetValueWrapper().StoreNumber(preset.value);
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

bool CCommunicationService::LeaveToCaller(const Text& reason)
{
    if (m_failures)
        m_failures->push_back(reason.ToString());
    return m_failures != nullptr;
}

void CCommunicationService::TellUser(const Text& message)
{
    if (!LeaveToCaller(message))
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
