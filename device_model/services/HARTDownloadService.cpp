#include "device_model/services/HARTDownloadService.h"

#include "device_model/ICommunicationOptimizer.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/services/ICommandBasedCommunication.h"
#include "runtime/UserDialog.h"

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
    m_environment.communication.GetOptimizer().Reset();
    return TransferParameters(m_parameterIds);
}

bool CHARTDownloadService::TransferParameter(std::int32_t parameterId)
{
    return m_environment.communication.WriteParameter(parameterId, ReadBack::Dependents);
}

bool CHARTDownloadService::ExecuteCommand(const CCommandIdentifier& identifier)
{
    return m_environment.communication.ExecuteWriteCommand(identifier);
}
