#include "core/OnlineSession.h"

#include "core/DeviceWorker.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/ChangedValues.h"
#include "device_model/services/CommunicationRequest.h"
#include "framework/LogFailure.h"
#include "platform/text/Format.h"
#include "positioner/ParameterIds.h"
#include "runtime/Conversions.h"
#include "runtime/UserDialog.h"

#include <algorithm>
#include <map>
#include <optional>

namespace {

/// Names the changes that the device doesn't have, together with the reasons.
class CLostChanges
{
public:
    void Add(const CPrimitiveParameter& parameter, const std::u16string& reason)
    {
        std::u16string& names = m_names[reason];
        names += names.empty() ? u"" : u"\n";
        names += GetLanguageText(parameter.GetLabelKey()).View();
    }

    /// Returns an empty text when nothing was lost.
    std::u16string GetMessage() const
    {
        std::u16string message;
        for (const auto& [reason, names] : m_names) {
            message += message.empty() ? u"" : u"\n\n";
            message += Format(GetLanguageText(TextKey{u"CHANGES_NOT_WRITTEN"}), names, reason);
        }
        return message;
    }

private:
    std::map<std::u16string, std::u16string> m_names;
};

/// Writes the changes of one "Apply", one after the other.
class CChangeWriter
{
public:
    explicit CChangeWriter(CDeviceWorker& worker)
        : m_worker(worker)
        , m_communication(worker.GetDevice().GetModel().GetCommunicationService())
        , m_identification(worker.GetDevice().GetModel().GetIdentificationService())
    {
        m_communication.CollectFailures(&m_failures);
    }
    ~CChangeWriter() { m_communication.CollectFailures(nullptr); }
    CChangeWriter(const CChangeWriter&) = delete;
    CChangeWriter& operator=(const CChangeWriter&) = delete;

    /// Returns why the device doesn't have the change, or nothing when it was written.
    std::optional<std::u16string> Write(const CPrimitiveParameter& parameter)
    {
        if (const auto lostChoice = m_lostChoices.find(parameter.GetId()); lostChoice != m_lostChoices.end())
            return lostChoice->second;
        const auto reason = TryToWrite(parameter.GetId());
        // A choice that belongs to a value has the higher id. Alone, it would fix the valve where it happens to stand.
        if (const std::int32_t choice = parameter.GetAttributes().choiceParameter; reason && choice != 0) {
            m_communication.TakeBackChange(choice);
            m_lostChoices.emplace(choice, *reason);
        }
        return reason;
    }

private:
    std::optional<std::u16string> TryToWrite(std::int32_t id)
    {
        m_failures.clear();
        const bool isWritten = LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(), [&] {
            return IsDeviceThere() && m_communication.WriteParameter(id, ReadBack::No);
        });
        if (isWritten)
            return std::nullopt;
        if (!m_reasonOfLoss.empty()) {
            m_communication.TakeBackChange(id);
            return m_reasonOfLoss;
        }
        if (m_identification.IsDeviceLost()) {
            LeaveTellingToMessage();
            return GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
        }
        return m_failures.empty() ? GetLanguageText(TextKey{u"CHANGES_NOT_WRITTEN_UNKNOWN_REASON"}).ToString()
                                  : m_failures.front();
    }

    /// Checks the device before each change, as it may have been lost during the last one. Once it is gone, nothing
    /// more is written: another one may answer next.
    bool IsDeviceThere()
    {
        if (!m_reasonOfLoss.empty())
            return false;
        if (!m_worker.GetDevice().IsCommunicationSet())
            m_reasonOfLoss = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
        else if (!m_identification.IsDeviceKept() || !m_worker.GetDevice().IsExpectedDevice())
            m_reasonOfLoss = m_identification.GetIdentificationError();
        if (m_reasonOfLoss.empty())
            return true;
        LeaveTellingToMessage();
        return false;
    }
    /// The message about the changes says that the device is gone. Nobody else needs to.
    void LeaveTellingToMessage() { m_worker.GetDevice().BeginTellingUser(); }

    CDeviceWorker& m_worker;
    IHARTCommunication& m_communication;
    IIdentificationService& m_identification;
    std::vector<std::u16string> m_failures;
    std::u16string m_reasonOfLoss;
    /// Holds the choices whose values were not written, and why.
    std::map<std::int32_t, std::u16string> m_lostChoices;
};

/// The device refuses everything else while it is protected.
void OrderByProtection(std::vector<std::int32_t>& changes, const IVirtualMemory& online)
{
    const auto protection = std::ranges::find(changes, ParameterIds::write_protect);
    if (protection == changes.end())
        return;
    const bool isRemoved = online.GetPrimitiveParameter(ParameterIds::write_protect).GetValueWrapper().GetUInt32() == 0;
    if (isRemoved)
        std::rotate(changes.begin(), protection, protection + 1);
    else
        std::rotate(protection, protection + 1, changes.end());
}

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
    CDTMBaseImpl& instance = m_worker.GetInstance();
    const IVirtualMemory& online = m_worker.GetDevice().GetDataSet(DataSetId::Online);
    std::vector<std::int32_t> modified = CollectModifiedOnlineParameters();
    OrderByProtection(modified, online);
    instance.GetUIManager().NotifyAllControls(UpdateCode::WritingStarted,
                                              CConversions::ulong_to_string(modified.size()));

    CLostChanges lostChanges;
    {
        CChangeWriter writer(m_worker);
        std::int32_t number = 0;
        for (const std::int32_t id : modified) {
            ++number;
            const CPrimitiveParameter& parameter = online.GetPrimitiveParameter(id);
            if (const auto reason = writer.Write(parameter))
                lostChanges.Add(parameter, *reason);
            else
                instance.GetUIManager().NotifyAllControls(UpdateCode::WritingProgress,
                                                          CConversions::long_to_string(number));
        }
    }
    if (const std::u16string message = lostChanges.GetMessage(); !message.empty())
        LogFailure(instance.GetStatus(), SourceLocation(), [&] {
            CUserDialog(instance.GetContainerServices())
                .ShowDialog(Fdt::MessageType::Stop, GetLanguageText(TextKey{u"CHANGES_NOT_WRITTEN_TITLE"}), message);
        });
    m_worker.FollowDeviceTag();
}

void COnlineSession::GiveUpChanges()
{
    IVirtualMemory& online = m_worker.GetDevice().GetDataSet(DataSetId::Online);
    CLostChanges lostChanges;
    for (const std::int32_t id : online.GetEditedParameterIds())
        lostChanges.Add(online.GetPrimitiveParameter(id),
                        GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString());
    online.CancelEdit();
    if (const std::u16string message = lostChanges.GetMessage(); !message.empty())
        m_worker.GetInstance().GetNotification().SignalError(message);
}
