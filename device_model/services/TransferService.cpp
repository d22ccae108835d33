#include "device_model/services/TransferService.h"

#include "device_model/ActiveDataSet.h"
#include "device_model/CommandAssembler.h"
#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/CommunicationOptimizer.h"
#include "device_model/services/FailureScopes.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/InstanceStorage.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/StringUtilities.h"

#include <algorithm>

TransferResult CTransferService::PerformTransfer()
{
    const TransferResult result = IdentifyAndTransfer();
    // A cancel that came too late must not stop the next transfer.
    m_isCancelRequested = false;
    return result;
}

TransferResult CTransferService::IdentifyAndTransfer()
{
    const auto& library = m_environment.library;
    ReportProgress(0);
    if (!m_environment.identification.IsExpectedDeviceTypeConnected()) {
        ReportProgress(100);
        library.notification.SignalError(GetLanguageText(TextKey{u"ERROR_CONNECTED_DEVICE"}));
        return TransferResult::Failed;
    }

    IVirtualMemory& memory = GetOfflineDataSet();
    memory.BeginTransfer();
    TransferResult result = TransferResult::Failed;
    try {
        const CActiveDataSet offline(m_environment.parameters, DataSetId::Offline);
        // One message at the end says all.
        m_reasons.clear();
        const CFailureCollector collector(m_environment.communication, m_reasons);
        result = Transfer();
    } catch (...) {
        LogCurrentException(u"", SourceLocation(u"CTransferService::PerformTransfer"));
    }
    memory.EndTransfer(result == TransferResult::Completed);
    memory.RunUpdaters();
    if (result == TransferResult::Canceled && IsUndoneByCancel()) {
        ReportProgress(100);
        return result;
    }
    if (result == TransferResult::Completed) {
        ReportProgress(100);
        library.status.SetDataSetState(Fdt::DataSetState::AllDataLoaded);
    } else {
        library.notification.SignalError(DescribeIncomplete(result));
    }
    try {
        library.storage.Publish();
    } catch (...) {
        // The frame was already told.
        LogCurrentException(u"", SourceLocation(u"CTransferService::PerformTransfer"));
    }
    return result;
}

TransferResult CTransferService::TransferParameters(const std::vector<std::int32_t>& parameterIds)
{
    const std::size_t total = parameterIds.size() + m_commands.size();
    std::size_t done = 0;
    const auto transferAll = [&](const auto& items, const auto& transfer) {
        for (const auto& item : items) {
            if (m_isCancelRequested)
                break;
            if (!transfer(item))
                return false;
            // Another valve may answer since a command has got no answer.
            if (!m_environment.identification.IsDeviceKept()) {
                m_reasons.clear(); // The item was transferred all the same.
                return false;
            }
            ReportProgress(static_cast<std::int32_t>(100 * done++ / total));
        }
        return true;
    };

    if (parameterIds.empty())
        ReportProgress(50);
    if (!transferAll(parameterIds, [this](std::int32_t id) { return TransferGuarded(id); }) ||
        !transferAll(m_commands, [this](const CCommandIdentifier& identifier) { return ExecuteGuarded(identifier); }))
        return TransferResult::Failed;
    if (m_commands.empty())
        ReportProgress(99);
    return m_isCancelRequested ? TransferResult::Canceled : TransferResult::Completed;
}

std::vector<std::int32_t> CTransferService::SelectReads(const std::vector<std::int32_t>& parameterIds) const
{
    IHARTCommunication& communication = m_environment.communication;
    CCommunicationOptimizer optimizer(m_environment.parameters, communication.GetCommandSelector(),
                                      communication.GetCommandAssembler().GetCommandStore());
    return SelectRequiredReads(optimizer, parameterIds);
}

bool CTransferService::TransferGuarded(std::int32_t parameterId)
{
    m_reasons.clear();
    try {
        if (TransferParameter(parameterId))
            return true;
    } catch (...) {
        LogCurrentException(u"", SourceLocation(u"CTransferService::TransferParameter"));
    }
    const std::u16string name = m_environment.services.GetNameLookup().GetNameForID(parameterId);
    LogFailure(Format(GetLanguageText(m_texts.failedParameter), name, parameterId));
    return false;
}

bool CTransferService::ExecuteGuarded(const CCommandIdentifier& identifier)
{
    m_reasons.clear();
    try {
        if (ExecuteCommand(identifier))
            return true;
    } catch (...) {
        LogCurrentException(u"");
    }
    const auto [number, transaction] = std::pair(identifier.commandNumber, identifier.transactionNumber);
    const std::u16string name = m_environment.services.GetNameLookup().GetNameForID(number);
    LogFailure(Format(m_texts.failedCommand, name, number, transaction));
    return false;
}

void CTransferService::LogFailure(std::u16string_view details)
{
    m_environment.services.GetDeviceModelLogger().Log(LogLevel::Error, m_texts.logTitle, details);
}

void CTransferService::RemoveParameter(std::int32_t parameterId)
{
    if (const auto found = std::ranges::find(m_parameterIds, parameterId); found != m_parameterIds.end())
        m_parameterIds.erase(found);
}

bool CTransferService::HasParameter(std::int32_t parameterId) const
{
    return std::ranges::count(m_parameterIds, parameterId) != 0;
}

void CTransferService::ReportProgress(std::int32_t percent)
{
    m_environment.library.notification.SignalProgress(GetLanguageText(m_texts.progress), percent, percent != 100);
}

std::u16string CTransferService::ListNames(const std::vector<std::int32_t>& parameterIds) const
{
    std::u16string names;
    for (const std::int32_t id : parameterIds)
        CStringUtilities::AddPart(names, GetLanguageText(GetOfflineDataSet().GetPrimitiveParameter(id).GetLabelKey()),
                                  u", ");
    return names;
}

std::u16string CTransferService::GetReason() const
{
    if (!m_reasons.empty())
        return m_reasons.front();
    if (m_environment.identification.IsDeviceLost())
        return m_environment.identification.GetIdentificationError();
    return GetLanguageText(TextKey{u"CHANGES_NOT_WRITTEN_UNKNOWN_REASON"}).ToString();
}

IVirtualMemory& CTransferService::GetOfflineDataSet() const
{
    return m_environment.parameters.GetVirtualMemory(DataSetId::Offline);
}
