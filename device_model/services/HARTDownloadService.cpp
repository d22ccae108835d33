#include "device_model/services/HARTDownloadService.h"

#include "device_model/CommandAssembler.h"
#include "device_model/ICommunicationOptimizer.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/services/IHARTCommunication.h"
#include "device_model/services/IIdentificationService.h"
#include "platform/text/Format.h"
#include "runtime/UserDialog.h"

namespace {

/// Collects the reasons of failures until the end of the scope. The user gets no message about them.
class CFailureCollector
{
public:
    CFailureCollector(IHARTCommunication& communication, std::vector<std::u16string>& reasons)
        : m_communication(communication)
    {
        m_communication.CollectFailures(&reasons);
    }
    ~CFailureCollector() { m_communication.CollectFailures(nullptr); }
    CFailureCollector(const CFailureCollector&) = delete;
    CFailureCollector& operator=(const CFailureCollector&) = delete;

private:
    IHARTCommunication& m_communication;
};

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
    IHARTCommunication& communication = m_environment.communication;
    communication.GetOptimizer().Reset();
    m_written.clear();
    // One message names everything that is missing.
    const CFailureCollector collector(communication, m_reasons);
    return TransferParameters(m_parameterIds);
}

bool CHARTDownloadService::TransferParameter(std::int32_t parameterId)
{
    IHARTCommunication& communication = m_environment.communication;
    m_reasons.clear();
    if (!communication.WriteParameter(parameterId, ReadBack::Dependents))
        return false;
    m_written.insert(parameterId);
    const CCommandStore& commands = communication.GetCommandAssembler().GetCommandStore();
    const auto command = communication.GetCommandIdentifierForParameterWrite(parameterId);
    for (const CTransactionItem& item : commands.GetTransaction(command).request)
        m_written.insert(item.parameterId);
    return true;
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
