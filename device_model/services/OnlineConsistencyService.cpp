#include "device_model/services/OnlineConsistencyService.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/CommunicationOptimizer.h"
#include "device_model/services/ICommunication.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>

bool COnlineConsistencyService::CreateConsistentOnlineDataSet()
{
    bool isConsistent = false;
    try {
        isConsistent = ReadParameters();
    } catch (...) {
        LogCurrentException(u"");
    }
    if (!isConsistent)
        m_communication.GetOptimizer().Reset();
    m_isConsistent = isConsistent;
    ReportEnd(isConsistent);
    return isConsistent;
}

bool COnlineConsistencyService::ReadParameters()
{
    // The command before may have got no answer, and another device may be there by now.
    if (m_isCancelRequested || !m_identification.IsDeviceKept())
        return false;
    m_library.notification.SignalProgress({}, 0, true);
    m_library.controls.NotifyAllControls(UpdateCode::ConsistencyCheckStarted, {});
    m_library.controls.NotifyAllControls(UpdateCode::ConsistencyCheckProgress, u"0");

    const std::vector<std::int32_t> ids = SelectRequiredReads(
        m_communication.GetOptimizer(), m_readMode == ReadMode::WithUpdaters ? m_memory.GetParameterIdsWithUpdaters()
                                                                             : m_memory.GetReadableParameterIds());
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (m_isCancelRequested)
            return false;
        m_communication.ReadParameter(ids[i]);
        // Some channels only report a lost answer.
        if (m_identification.IsDeviceLost()) {
            if (!m_identification.IsSameDeviceConnected())
                return false;
            m_communication.ReadParameter(ids[i]);
        }
        ReportProgress(GetLanguageText(TextKey{u"ONLINE_CONSISTENCY_LOADING"}),
                       static_cast<std::int32_t>(100 * (i + 1) / ids.size()));
    }
    m_memory.RunUpdaters();
    // The device may refuse some of the values, but not all of them.
    return ids.empty() || std::ranges::any_of(ids, [this](std::int32_t id) {
               return m_memory.GetPrimitiveParameter(id).IsToldByDevice();
           });
}

void COnlineConsistencyService::ReportProgress(std::u16string_view title, std::int32_t percent)
{
    m_library.notification.SignalProgress(title, percent, true);
    m_library.controls.NotifyAllControls(UpdateCode::ConsistencyCheckProgress, Format(u"%d", percent));
}

void COnlineConsistencyService::ReportEnd(bool isConsistent)
{
    const bool isCanceled = m_isCancelRequested.exchange(false);
    m_library.controls.NotifyAllControls(UpdateCode::ConsistencyCheckProgress, u"100");
    m_library.notification.SignalProgress({}, 100, true);
    m_library.controls.NotifyAllControls(UpdateCode::ConsistencyCheckFinished,
                                         isConsistent ? u"success" : (isCanceled ? u"canceled" : u"error"));
    m_library.notification.SignalProgress({}, 100, false);
}
