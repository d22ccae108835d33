#include "device_model/services/HARTUploadService.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/services/IHARTCommunication.h"

CHartUploadService::CHartUploadService(const CUpDownLoadEnvironment& environment)
    : CTransferService(environment,
                       {.progress = TextKey{u"UPLOAD_SERVICE_PROGRESS"},
                        .failedParameter = TextKey{u"UPLOAD_SERVICE_ERROR_READING_PARAM"},
                        .failedCommand = u"Error executing the read command '%s' with command number:\t%d, "
                                         u"transaction number:\t%d.",
                        .logTitle = u"Error during upload"})
{
}

TransferResult CHartUploadService::Transfer()
{
    GetOfflineDataSet().BeginEdit(); // The former edits come back if this upload fails.
    return TransferParameters(SelectReads(m_parameterIds));
}

std::u16string CHartUploadService::DescribeIncomplete(TransferResult) const
{
    return GetLanguageText(TextKey{u"UPLOAD_SERVICE_FAILED"}).ToString() + u"\n" + GetReason();
}

bool CHartUploadService::TransferParameter(std::int32_t parameterId)
{
    return m_environment.communication.ReadParameter(parameterId);
}

bool CHartUploadService::ExecuteCommand(const CCommandIdentifier& identifier)
{
    return m_environment.communication.ExecuteReadCommand(identifier);
}
