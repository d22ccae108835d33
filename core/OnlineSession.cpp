#include "core/OnlineSession.h"

#include "core/DeviceWorker.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/ChangedValues.h"
#include "device_model/services/CommunicationRequest.h"
#include "framework/LogFailure.h"
#include "platform/text/Format.h"
#include "runtime/Conversions.h"
#include "runtime/UserDialog.h"

#include <map>
#include <utility>

namespace {

/// Tells the user what the device has refused, once for all values.
class CRefusedChanges
{
public:
    explicit CRefusedChanges(IHARTCommunication& communication) : m_communication(communication)
    {
        m_communication.CollectRefusals(&m_reasons);
    }
    ~CRefusedChanges() { m_communication.CollectRefusals(nullptr); }
    CRefusedChanges(const CRefusedChanges&) = delete;
    CRefusedChanges& operator=(const CRefusedChanges&) = delete;

    /// Call it after each attempt to write a value. It takes the reasons that the device has just given.
    void Note(const CPrimitiveParameter& parameter, bool isWritten)
    {
        const std::vector<std::u16string> reasons = std::exchange(m_reasons, {});
        if (isWritten || reasons.empty())
            return;
        std::u16string& names = m_names[reasons.front()];
        names += names.empty() ? u"" : u"\n";
        names += GetLanguageText(parameter.GetLabelKey()).View();
    }

    void Show(IContainerServices& container) const
    {
        std::u16string message;
        for (const auto& [reason, names] : m_names) {
            message += message.empty() ? u"" : u"\n\n";
            message += Format(GetLanguageText(TextKey{u"CHANGES_REFUSED"}), names, reason);
        }
        if (!message.empty())
            CUserDialog(container).ShowDialog(Fdt::MessageType::Stop, GetLanguageText(TextKey{u"RESPONSE_CODE"}),
                                              message);
    }

private:
    IHARTCommunication& m_communication;
    std::vector<std::u16string> m_reasons;
    std::map<std::u16string, std::u16string> m_names;
};

} // namespace

bool COnlineSession::IsDeviceReady()
{
    return m_worker.GetDevice().IsCommunicationSet() && m_worker.GetDevice().EnsureConsistentOnlineData();
}

bool COnlineSession::IsDeviceKept()
{
    IIdentificationService& identification = m_worker.GetDevice().GetModel().GetIdentificationService();
    const bool isKept = identification.IsDeviceKept();
    if (!isKept)
        m_worker.GetInstance().GetNotification().SignalError(identification.GetIdentificationError());
    return isKept;
}

void COnlineSession::ReadParameter(std::int32_t parameterId)
{
    // When the line is gone, the check after the first try tells the user so, once for all values.
    if (IsDeviceReady() && !TryToRead(parameterId) && IsDeviceReady())
        m_worker.GetDevice().GetModel().GetCommunicationService().ReadParameter(parameterId);
}

/// Returns whether there was an answer. The user isn't told.
bool COnlineSession::TryToRead(std::int32_t parameterId)
{
    IHARTCommunication& communication = m_worker.GetDevice().GetModel().GetCommunicationService();
    communication.LeaveLostAnswersToCaller(true);
    const bool isAnswered = LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        communication.ReadParameter(parameterId);
        return true;
    });
    communication.LeaveLostAnswersToCaller(false);
    return isAnswered;
}

void COnlineSession::WriteParameter(std::int32_t parameterId, int exchangeCount)
{
    CDevice& device = m_worker.GetDevice();
    ICommunication& communication = device.GetModel().GetCommunicationService();
    // A read that was queued before may have met the next device.
    const bool isForFormer = exchangeCount != device.GetExchangeCount();
    if (isForFormer)
        m_worker.GetInstance().GetNotification().SignalError(GetLanguageText(TextKey{u"ERROR_DEVICE_EXCHANGED"}));
    const bool isReady = !isForFormer && device.IsCommunicationSet() && IsDeviceKept() && [&] {
        // This may read the device, which would overwrite what the user has changed.
        const CChangedValues changedValues(device.GetDataSet(DataSetId::Online), parameterId);
        return IsDeviceReady();
    }();
    if (!isReady)
        communication.TakeBackChange(parameterId);
    else if (communication.WriteParameter(parameterId, ReadBack::Dependents))
        m_worker.GetInstance().GetStatus().SetDataSetState(Fdt::DataSetState::ValidModified);
    m_worker.FollowDeviceTag();
}

void COnlineSession::ExecuteCommand(std::u16string_view commandIdentifier)
{
    if (!IsDeviceReady())
        return;
    m_worker.GetDevice().GetModel().GetCommunicationService().HandleCommunicationRequest(
        {.type = CommunicationRequest::Type::ExecuteCommand, .commandIdentifier = std::u16string(commandIdentifier)});
}

bool COnlineSession::IsDeviceAnswering(TextKey refusal)
{
    const bool isAnswering = m_worker.GetDevice().GetModel().GetIdentificationService().IsExpectedDeviceTypeConnected();
    if (!isAnswering)
        m_worker.GetInstance().GetNotification().SignalError(GetLanguageText(refusal));
    return isAnswering;
}

void COnlineSession::ExecutePreEditAction(std::u16string_view controls)
{
    if (IsDeviceAnswering(TextKey{u"PREEDIT_ACTION_DEVICE_DISCONNECT"}))
        m_worker.GetDevice().GetModel().GetUIService().ExecutePreEditActions(DataSetId::Online, controls);
}

void COnlineSession::ExecutePostEditAction(std::int32_t parameterId)
{
    if (IsDeviceAnswering(TextKey{u"POSTEDIT_ACTION_DEVICE_DISCONNECT"}))
        m_worker.GetDevice().GetModel().GetUIService().ExecutePostEditAction(DataSetId::Online, parameterId);
}

/// Stores all changes, and returns the parameters that must be written: only those that the user can see.
std::vector<std::int32_t> COnlineSession::CollectModifiedOnlineParameters()
{
    IVirtualMemory& online = m_worker.GetDevice().GetDataSet(DataSetId::Online);
    std::vector<std::int32_t> modified = online.GetEditedParameterIds();
    online.ApplyEdit();
    std::erase_if(modified, [&](std::int32_t id) { return !online.GetPrimitiveParameter(id).IsVisible(); });
    return modified;
}

void COnlineSession::ApplyModifedOnlineParameters()
{
    CDevice& device = m_worker.GetDevice();
    if (!device.IsCommunicationSet() || !device.IsExpectedDevice())
        return;
    IControlNotifier& controls = m_worker.GetInstance().GetUIManager();
    IHARTCommunication& communication = device.GetModel().GetCommunicationService();
    const std::vector<std::int32_t> modified = CollectModifiedOnlineParameters();
    controls.NotifyAllControls(UpdateCode::WritingStarted, CConversions::ulong_to_string(modified.size()));

    CRefusedChanges refusedChanges(communication);
    bool isKept = true;
    std::int32_t number = 0;
    for (const std::int32_t id : modified) {
        ++number;
        // Checks the device for each of them, as the connection may have been lost during the last one.
        const bool isWritten = LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(), [&] {
            isKept = isKept && IsDeviceKept();
            if (isKept && device.IsExpectedDevice())
                return communication.WriteParameter(id, ReadBack::No);
            communication.TakeBackChange(id);
            return false;
        });
        if (isWritten)
            controls.NotifyAllControls(UpdateCode::WritingProgress, CConversions::long_to_string(number));
        refusedChanges.Note(device.GetDataSet(DataSetId::Online).GetPrimitiveParameter(id), isWritten);
    }
    LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(),
               [&] { refusedChanges.Show(m_worker.GetInstance().GetContainerServices()); });
    m_worker.FollowDeviceTag();
}
