#include "core/OnlineSession.h"

#include "core/DeviceWorker.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/CommunicationRequest.h"
#include "device_model/services/FailureScopes.h"
#include "framework/LogFailure.h"
#include "platform/text/Format.h"
#include "positioner/ParameterIds.h"
#include "runtime/Conversions.h"
#include "runtime/StringUtilities.h"
#include "runtime/UserDialog.h"

#include <algorithm>
#include <map>
#include <optional>

namespace {

/// Tells why the device doesn't have a change, or may not have it.
struct Loss
{
    std::u16string reason;
    /// The change was sent, but the answer was lost.
    bool isUncertain = false;

    friend auto operator<=>(const Loss&, const Loss&) = default;
};

/// Names the changes that the device doesn't have, together with the reasons.
class CLostChanges
{
public:
    void Add(const CPrimitiveParameter& parameter, const Loss& loss)
    {
        CStringUtilities::AddPart(m_names[loss], GetLanguageText(parameter.GetLabelKey()), u"\n");
    }

    /// Returns an empty text when nothing was lost.
    std::u16string GetMessage() const
    {
        std::u16string message;
        for (const auto& [loss, names] : m_names) {
            const std::u16string_view text =
                loss.isUncertain ? TextKey{u"CHANGES_NOT_CONFIRMED"} : TextKey{u"CHANGES_NOT_WRITTEN"};
            CStringUtilities::AddPart(message, Format(GetLanguageText(text), names, loss.reason), u"\n\n");
        }
        return message;
    }

private:
    std::map<Loss, std::u16string> m_names;
};

/// Writes the changes of one order, one after the other.
class CChangeWriter
{
public:
    CChangeWriter(CDeviceWorker& worker, CDeviceOrder& order)
        : m_device(worker.GetDevice())
        , m_status(worker.GetInstance().GetStatus())
        , m_communication(m_device.GetModel().GetCommunicationService())
        , m_identification(m_device.GetModel().GetIdentificationService())
        , m_order(order)
    {
    }

    /// Returns why the device doesn't have the change, or nothing when it was written.
    std::optional<Loss> Write(CPrimitiveParameter& parameter)
    {
        if (const auto lostChoice = m_lostChoices.find(parameter.GetId()); lostChoice != m_lostChoices.end())
            return lostChoice->second;
        const auto loss = TryToWrite(parameter);
        if (!loss)
            return std::nullopt;
        GiveUp(parameter, *loss);
        // A choice that belongs to a value has the higher id. Alone, it would fix the valve where it happens to stand.
        const std::int32_t choice = parameter.GetAttributes().choiceParameter;
        if (m_order.GetChanges().Find(choice)) {
            m_lostChoices.emplace(choice, *loss);
            GiveUp(m_device.GetDataSet(DataSetId::Online).GetPrimitiveParameter(choice), *loss);
        }
        return loss;
    }

private:
    void GiveUp(const CPrimitiveParameter& parameter, const Loss& loss)
    {
        const std::int32_t id = parameter.GetId();
        const ValueBytes value = m_order.GetChanges().Find(id)->value;
        m_order.GetChanges().Remove(id);
        // The device never tells whether it holds a value fixed. If it may have fixed it, count on that.
        if (loss.isUncertain && !CanRead(parameter.GetHandling()) && ReadInteger(value) != 0)
            m_device.GetDataSet(DataSetId::Online).SetParameterRawValue(id, value);
    }

    std::optional<Loss> TryToWrite(CPrimitiveParameter& parameter)
    {
        const std::int32_t id = parameter.GetId();
        m_failures.clear();
        bool isRefused = false;
        const bool isWritten = LogFailure(m_status, SourceLocation(), [&] {
            isRefused = IsDeviceThere() && !m_communication.WriteChange(m_order.GetChanges(), id, ReadBack::No);
            return m_reasonOfLoss.empty() && !isRefused;
        });
        if (isWritten)
            return std::nullopt;
        const CWriteOrder::Change change = *m_order.GetChanges().Find(id);
        const Loss loss = {GetReason()};
        const bool isAnswered = isRefused && !m_identification.IsDeviceLost() && !change.isDelayed;
        if (isAnswered || !change.isSent)
            return loss;

        m_order.GetChanges().ForgetReads();
        // The device may have obeyed, or may still do so. So ask what it has now, unless that proves nothing. A live
        // value may be the wanted one by chance, or have moved on.
        if (change.isDelayed || !CanRead(parameter.GetHandling()) || parameter.GetAttributes().isDynamic)
            return Loss{loss.reason, true};
        parameter.GetValueWrapper().Forget();
        LogFailure(m_status, SourceLocation(), [&] { return IsDeviceThere() && m_communication.ReadParameter(id); });
        if (!parameter.IsKnown())
            return Loss{GetReason(), true};
        return parameter.GetRawValue() == change.value ? std::nullopt : std::optional(loss);
    }

    /// Returns why the last change wasn't written.
    std::u16string GetReason()
    {
        if (!m_reasonOfLoss.empty())
            return m_reasonOfLoss;
        if (m_identification.IsDeviceLost()) {
            LeaveTellingToMessage();
            return m_identification.GetIdentificationError();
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
        if (!m_device.IsCommunicationSet())
            m_reasonOfLoss = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
        // When the device is gone, `IsDeviceKept` finds the reason. `IsExpectedDevice` would tell the user, too.
        else if (!m_identification.IsDeviceKept() || !m_device.IsExpectedDevice())
            m_reasonOfLoss = m_identification.GetIdentificationError();
        else if (m_order.IsForFormerDevice(m_device))
            m_reasonOfLoss = GetLanguageText(TextKey{u"ERROR_DEVICE_EXCHANGED"}).ToString();
        if (m_reasonOfLoss.empty())
            return true;
        LeaveTellingToMessage();
        return false;
    }
    /// The message about the changes says that the device is gone. Nobody else needs to.
    void LeaveTellingToMessage() { m_device.BeginTellingUser(); }

    CDevice& m_device;
    const IDTMStatus& m_status;
    IHARTCommunication& m_communication;
    IIdentificationService& m_identification;
    CDeviceOrder& m_order;
    std::vector<std::u16string> m_failures;
    const CFailureCollector m_collector{m_communication, m_failures};
    std::u16string m_reasonOfLoss;
    /// Holds the choices whose values were not written, and why.
    std::map<std::int32_t, Loss> m_lostChoices;
};

/// Lists the parameters in the order in which they must be written. The device refuses everything else while it is
/// protected.
std::vector<std::int32_t> ListChanges(CWriteOrder& order)
{
    std::vector<std::int32_t> ids;
    for (const CWriteOrder::Change& change : order.GetAll())
        ids.push_back(change.parameterId);
    const auto protection = std::ranges::find(ids, ParameterIds::write_protect);
    if (protection == ids.end())
        return ids;
    const bool isRemoved = ReadInteger(order.Find(ParameterIds::write_protect)->value) == 0;
    if (isRemoved)
        std::rotate(ids.begin(), protection, protection + 1);
    else
        std::rotate(protection, protection + 1, ids.end());
    return ids;
}

} // namespace

CDeviceOrder::CDeviceOrder(CDevice& device)
    : m_exchangeCount(device.GetExchangeCount()), m_changes(device.GetDataSet(DataSetId::Online))
{
}

CDeviceOrder::CDeviceOrder(CDevice& device, std::int32_t parameterId)
    : m_exchangeCount(device.GetExchangeCount()), m_changes(device.GetDataSet(DataSetId::Online), parameterId)
{
}

bool CDeviceOrder::IsForFormerDevice(const CDevice& device) const
{
    return m_exchangeCount != device.GetExchangeCount();
}

void CDeviceOrder::Begin(const CDevice& device)
{
    // An exchange has removed all entries, but nobody has given them up.
    if (!IsForFormerDevice(device))
        m_changes.Begin();
}

bool CDeviceOrder::IsCancelledTooLate(const CDevice& device) const
{
    return !IsForFormerDevice(device) && m_changes.IsCancelledTooLate();
}

bool COnlineSession::IsDeviceReady()
{
    return m_worker.GetDevice().IsCommunicationSet() && m_worker.GetDevice().EnsureConsistentOnlineData();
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
    const CQuietLostAnswers quiet(communication);
    return LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        communication.ReadParameter(parameterId);
        return true;
    });
}

void COnlineSession::WriteParameter(CDeviceOrder& order, std::int32_t parameterId)
{
    CDevice& device = m_worker.GetDevice();
    IIdentificationService& identification = device.GetModel().GetIdentificationService();
    CDTMBaseImpl& instance = m_worker.GetInstance();
    if (!device.IsCommunicationSet())
        return;
    if (!identification.IsDeviceKept())
        return instance.GetNotification().SignalError(identification.GetIdentificationError());
    if (!IsDeviceReady())
        return;
    // A read that was queued before may have met the next device.
    if (order.IsForFormerDevice(device))
        return instance.GetNotification().SignalError(GetLanguageText(TextKey{u"ERROR_DEVICE_EXCHANGED"}));
    if (!device.GetModel().GetCommunicationService().WriteChange(order.GetChanges(), parameterId, ReadBack::Dependents))
        return;
    instance.GetStatus().SetDataSetState(Fdt::DataSetState::ValidModified);
    if (parameterId == ParameterIds::tag)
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

void COnlineSession::ApplyModifedOnlineParameters(CDeviceOrder& order)
{
    CDTMBaseImpl& instance = m_worker.GetInstance();
    order.Begin(m_worker.GetDevice());
    const std::vector<std::int32_t> ids = ListChanges(order.GetChanges());
    instance.GetUIManager().NotifyAllControls(UpdateCode::WritingStarted, CConversions::ulong_to_string(ids.size()));

    CLostChanges lostChanges;
    std::u16string written;
    {
        CChangeWriter writer(m_worker, order);
        std::int32_t number = 0;
        for (const std::int32_t id : ids) {
            ++number;
            CPrimitiveParameter& parameter =
                m_worker.GetDevice().GetDataSet(DataSetId::Online).GetPrimitiveParameter(id);
            if (const auto loss = writer.Write(parameter)) {
                lostChanges.Add(parameter, *loss);
                continue;
            }
            CStringUtilities::AddPart(written, GetLanguageText(parameter.GetLabelKey()), u"\n");
            instance.GetUIManager().NotifyAllControls(UpdateCode::WritingProgress,
                                                      CConversions::long_to_string(number));
        }
    }
    std::u16string message = lostChanges.GetMessage();
    const bool isLost = !message.empty();
    if (!written.empty() && order.IsCancelledTooLate(m_worker.GetDevice()))
        CStringUtilities::AddPart(message, Format(GetLanguageText(TextKey{u"CHANGES_CANCELED_TOO_LATE"}), written),
                                  u"\n\n");
    order.GetChanges().End();
    if (!message.empty())
        LogFailure(instance.GetStatus(), SourceLocation(), [&] {
            CUserDialog(instance.GetContainerServices())
                .ShowDialog(isLost ? Fdt::MessageType::Stop : Fdt::MessageType::Information,
                            GetLanguageText(isLost ? TextKey{u"CHANGES_NOT_WRITTEN_TITLE"}
                                                   : TextKey{u"CHANGES_CANCELED_TOO_LATE_TITLE"}),
                            message);
        });
    if (order.GetChanges().Find(ParameterIds::tag))
        m_worker.FollowDeviceTag();
}

void COnlineSession::GiveUpChanges(CDeviceOrder& order)
{
    order.Begin(m_worker.GetDevice());
    CLostChanges lostChanges;
    for (const CWriteOrder::Change& change : order.GetChanges().GetAll())
        lostChanges.Add(m_worker.GetDevice().GetDataSet(DataSetId::Online).GetPrimitiveParameter(change.parameterId),
                        {GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString()});
    order.GetChanges().End();
    if (const std::u16string message = lostChanges.GetMessage(); !message.empty())
        m_worker.GetInstance().GetNotification().SignalError(message);
}
