#include "device_model/services/HARTDownloadService.h"

#include "device_model/ActiveDataSet.h"
#include "device_model/CommandAssembler.h"
#include "device_model/ParameterFactory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/VirtualMemory.h"
#include "device_model/services/CommunicationOptimizer.h"
#include "device_model/services/FailureScopes.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "runtime/UserDialog.h"

#include <algorithm>

namespace {

/// Returns whether a new instance has the same value.
bool IsDefault(const CPrimitiveParameter& parameter, ICommonServices& services)
{
    CVirtualMemory newInstance(services, u"NewInstance", DataSetKind::Offline);
    const CPrimitiveParameter& unset = CParameterFactory(newInstance).CreateParameter(parameter.GetDefinition());
    return unset.GetRawValue() == parameter.GetRawValue();
}

} // namespace

CHARTDownloadService::CHARTDownloadService(const CUpDownLoadEnvironment& environment)
    : CTransferService(environment,
                       {.progress = TextKey{u"DOWNLOAD_SERVICE_PROGRESS"},
                        .failedParameter = TextKey{u"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM"},
                        .failedCommand = u"Error executing the write command '%s' with command number:\t%d, "
                                         u"transaction number:\t%d.",
                        .logTitle = u"Error during download"})
{
}

bool CHARTDownloadService::PrepareTransfer()
{
    IVirtualMemory& memory = GetOfflineDataSet();
    if (!memory.HasEditChanges())
        return true;

    const Fdt::PressedButton answer =
        CUserDialog(m_environment.library.container)
            .ShowDialog(Fdt::MessageType::Question, GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_PROGRESS"}),
                        GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_UNAPPLIED_DATA"}), Fdt::MessageButtons::OkCancel,
                        Fdt::DefaultButton::Cancel);
    return answer == Fdt::PressedButton::Ok && memory.CancelEdit();
}

TransferResult CHARTDownloadService::Transfer()
{
    ICommunicationOptimizer& optimizer = m_environment.communication.GetOptimizer();
    optimizer.Reset();
    m_written.clear();
    IVirtualMemory& memory = GetOfflineDataSet();
    std::vector<std::int32_t> configuredIds = m_parameterIds;
    const auto unknown = std::ranges::stable_partition(configuredIds, [&](std::int32_t id) {
        return !IsDefault(memory.GetPrimitiveParameter(id), m_environment.services);
    });
    m_unknownIds.assign(unknown.begin(), unknown.end());
    configuredIds.erase(unknown.begin(), unknown.end());

    // Commands carry several values, so all unknown ones are needed before the first is sent.
    std::vector<std::int32_t> ids = SelectRequiredReads(optimizer, m_unknownIds);
    ids.insert(ids.end(), configuredIds.begin(), configuredIds.end());
    memory.BeginTransfer();
    const TransferResult result = [&] {
        // One message names everything that is missing.
        const CFailureCollector collector(m_environment.communication, m_reasons);
        return TransferParameters(ids);
    }();
    memory.EndTransfer(result == TransferResult::Completed);
    if (result == TransferResult::Completed)
        ReportKeptValues();
    return result;
}

bool CHARTDownloadService::TransferParameter(std::int32_t parameterId)
{
    m_reasons.clear();
    return std::ranges::count(m_unknownIds, parameterId) != 0 ? TakeOverFromDevice(parameterId)
                                                              : WriteConfiguredValue(parameterId);
}

bool CHARTDownloadService::WriteConfiguredValue(std::int32_t parameterId)
{
    IHARTCommunication& communication = m_environment.communication;
    if (!communication.WriteParameter(parameterId, ReadBack::Dependents))
        return false;
    m_written.insert(parameterId);
    const CCommandStore& commands = communication.GetCommandAssembler().GetCommandStore();
    const auto command = communication.GetCommandIdentifierForParameterWrite(parameterId);
    for (const CTransactionItem& item : commands.GetTransaction(command).request)
        m_written.insert(item.parameterId);
    return true;
}

bool CHARTDownloadService::TakeOverFromDevice(std::int32_t parameterId)
{
    // The answer may bring other values, too. The configured ones must stay as they are.
    const CActiveDataSet active(m_environment.parameters, DataSetId::Online);
    if (!m_environment.communication.ReadParameter(parameterId))
        return false;
    const IVirtualMemory& online = m_environment.parameters.GetActiveVirtualMemory();
    for (const std::int32_t id : m_unknownIds)
        GetOfflineDataSet().GetPrimitiveParameter(id).GetValueWrapper().SetBytes(
            online.GetPrimitiveParameter(id).GetRawValue());
    return true;
}

void CHARTDownloadService::ReportKeptValues() const
{
    std::u16string names;
    for (const std::int32_t id : m_unknownIds) {
        const CPrimitiveParameter& parameter = GetOfflineDataSet().GetPrimitiveParameter(id);
        if (!IsDefault(parameter, m_environment.services))
            names.append(u"\n").append(GetLanguageText(parameter.GetLabelKey()).View());
    }
    if (!names.empty())
        m_environment.library.notification.SignalError(
            Format(GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_KEPT_VALUES"}), names));
}

std::u16string CHARTDownloadService::GetParameterNames() const
{
    std::vector<std::int32_t> ids = m_parameterIds;
    std::erase_if(ids, [this](std::int32_t id) { return std::ranges::count(m_unknownIds, id) != 0; });
    return ListNames(ids);
}

std::u16string CHARTDownloadService::DescribeFailure() const
{
    std::vector<std::int32_t> missing = m_parameterIds;
    std::erase_if(missing, [this](std::int32_t id) { return m_written.contains(id); });
    return Format(GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_INCOMPLETE"}), ListNames(missing), GetReason());
}

std::u16string CHARTDownloadService::GetReason() const
{
    if (!m_reasons.empty())
        return m_reasons.front();
    if (m_environment.identification.IsDeviceLost())
        return m_environment.identification.GetIdentificationError();
    return GetLanguageText(TextKey{u"CHANGES_NOT_WRITTEN_UNKNOWN_REASON"}).ToString();
}

bool CHARTDownloadService::ExecuteCommand(const CCommandIdentifier& identifier)
{
    return m_environment.communication.ExecuteWriteCommand(identifier);
}
