/*
 * Refreshes values of the online data set before they are printed. Both public methods pass their
 * work to `Read`, which decides whether to run it and what a failure means. With a demanded
 * upload, the exception reaches the caller. Otherwise, the first failure is logged and signalled
 * once, and later reads return at once.
 */
#include "core/UploadForPrinting.h"

#include "core/CustomViews.h"
#include "device_model/CommandAssembler.h"
#include "device_model/IDeviceModel.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/DTMNotification.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

CUploadForPrinting::CUploadForPrinting(IDeviceModel& model, IDTMNotification& notification, UploadBeforePrint upload,
                                       const std::atomic<bool>& isAllowed)
    : m_model(model)
    , m_online(model.GetParameters().GetVirtualMemory(DataSetId::Online))
    , m_notification(notification)
    , m_upload(upload)
    , m_isAllowed(isAllowed)
    , m_readCommands(model.GetParameters(), model.GetCommunicationService().GetCommandSelector(),
                     model.GetCommunicationService().GetCommandAssembler().GetCommandStore())
    , m_quiet(model.GetCommunicationService())
{
}

template <typename Work>
void CUploadForPrinting::Read(const Work& work)
try {
    if (m_hasFailed)
        return;
    // The permission is read again after the work, as it can be withdrawn meanwhile. Both cases
    // count as a lost connection.
    if (m_isAllowed)
        work();
    // After a lost answer, another device may answer the next command.
    if (!m_isAllowed || m_model.GetIdentificationService().IsDeviceLost())
        throw CBaseException(GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}), {});
} catch (...) {
    if (m_upload == UploadBeforePrint::Demanded)
        throw;
    LogCurrentException(u"");
    // This makes the remaining reads of the document return early, so the error is signalled only
    // once.
    m_hasFailed = true;
    m_notification.SignalError(GetLanguageText(TextKey{u"ERROR_UPLOAD_PRINT"}));
}

void CUploadForPrinting::ReadParameter(std::int32_t parameterId)
{
    Read([&] {
        // A parameter that the online data set lacks is skipped without an error, as is one
        // without the primary flag.
        const CPrimitiveParameter* const parameter = m_online.FindPrimitiveParameter(parameterId);
        if (parameter && parameter->GetPrimaryFlag() && m_readCommands.IsReadRequired(parameterId))
            m_model.GetCommunicationService().ReadParameter(parameterId);
    });
}

void CUploadForPrinting::ReadHistogram(std::int32_t viewId)
{
    Read([&] {
        try {
            ::ReadHistogram(m_model, viewId);
        } catch (const CBaseException&) {
            // A device that refuses this still tells the rest.
            if (m_model.GetIdentificationService().IsDeviceLost())
                throw;
            // Swallowing the refusal here keeps it from `Read`, which would otherwise give up the
            // rest of the document. Exceptions of other types still get there.
            LogCurrentException(u"");
        }
    });
}
