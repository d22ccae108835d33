#include "device_model/services/TransferService.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "device_model/IParameters.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/InstanceStorage.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"

namespace {

/// Another data set is the active one to the end of the scope.
class CActiveDataSet
{
public:
    CActiveDataSet(IParameters& parameters, DataSetId id)
        : m_parameters(parameters), m_former(parameters.GetActiveDataSetId())
    {
        m_parameters.SetActiveVirtualMemory(id);
    }
    ~CActiveDataSet() { m_parameters.SetActiveVirtualMemory(m_former); }
    CActiveDataSet(const CActiveDataSet&) = delete;
    CActiveDataSet& operator=(const CActiveDataSet&) = delete;

private:
    IParameters& m_parameters;
    const DataSetId m_former;
};

} // namespace

TransferResult CTransferService::PerformTransfer()
{
    const TransferResult result = IdentifyAndTransfer();
    // One that came too late must not stop the next transfer.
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

    TransferResult result = TransferResult::Failed;
    try {
        const CActiveDataSet offline(m_environment.parameters, DataSetId::Offline);
        result = Transfer();
    } catch (...) {
        LogCurrentException(u"", SourceLocation(u"CTransferService::PerformTransfer"));
    }
    if (result == TransferResult::Canceled && IsUndoneByCancel())
        return result;
    if (result == TransferResult::Completed) {
        ReportProgress(100);
        library.status.SetDataSetState(Fdt::DataSetState::AllDataLoaded);
    }
    try {
        library.storage.Publish();
    } catch (...) {
        // The frame has heard of it.
        LogCurrentException(u"", SourceLocation(u"CTransferService::PerformTransfer"));
    }
    return result;
}

TransferResult CTransferService::TransferParameters(const std::vector<std::int32_t>& parameterIds)
{
    if (parameterIds.empty())
        ReportProgress(50);
    for (std::size_t i = 0; i < parameterIds.size(); ++i) {
        if (m_isCancelRequested)
            break;
        if (!TransferGuarded(parameterIds[i]))
            return TransferResult::Failed;
        ReportProgress(static_cast<std::int32_t>(100 * i / parameterIds.size()));
    }
    ReportProgress(99);
    return m_isCancelRequested ? TransferResult::Canceled : TransferResult::Completed;
}

bool CTransferService::TransferGuarded(std::int32_t parameterId)
{
    try {
        if (TransferParameter(parameterId))
            return true;
    } catch (...) {
        LogCurrentException(u"", SourceLocation(u"CTransferService::TransferParameter"));
    }

    const std::u16string name = m_environment.services.GetNameLookup().GetNameForID(parameterId);
    m_environment.services.GetDeviceModelLogger().Log(
        LogLevel::Error, m_texts.logTitle, Format(GetLanguageText(m_texts.failedParameter), name, parameterId));
    return false;
}

void CTransferService::ReportProgress(std::int32_t percent)
{
    m_environment.library.notification.SignalProgress(GetLanguageText(m_texts.progress), percent, percent != 100);
}

IVirtualMemory& CTransferService::GetOfflineDataSet() const
{
    return m_environment.parameters.GetVirtualMemory(DataSetId::Offline);
}
