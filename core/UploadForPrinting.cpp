#include "core/UploadForPrinting.h"

#include "device_model/CommandAssembler.h"
#include "device_model/IDeviceModel.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/IHARTCommunication.h"
#include "interfaces/DTMNotification.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

CUploadForPrinting::CUploadForPrinting(IDeviceModel& model, IDTMNotification& notification)
    : m_online(model.GetParameters().GetVirtualMemory(DataSetId::Online))
    , m_communication(model.GetCommunicationService())
    , m_notification(notification)
    , m_readCommands(model.GetParameters(), model.GetCommunicationService().GetCommandSelector(),
                     model.GetCommunicationService().GetCommandAssembler().GetCommandStore())
{
}

void CUploadForPrinting::ReadParameter(std::int32_t parameterId)
try {
    const CPrimitiveParameter* const parameter = m_online.FindPrimitiveParameter(parameterId);
    if (!m_hasFailed && parameter && parameter->GetPrimaryFlag() && m_readCommands.IsReadRequired(parameterId))
        m_communication.ReadParameter(parameterId);
} catch (...) {
    LogCurrentException(u"");
    m_hasFailed = true;
    m_notification.SignalError(GetLanguageText(TextKey{u"ERROR_UPLOAD_PRINT"}));
}
