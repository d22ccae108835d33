#include "core/Device.h"

#include "device_model/StringParameter.h"
#include "device_model/methods/DeviceRestorer.h"
#include "framework/DTMBaseImpl.h"
#include "framework/LogFailure.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/text/Characters.h"
#include "positioner/DeviceCatalogue.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/DeviceStatus.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/UserDialog.h"

using namespace std::chrono_literals;

namespace {

/// The longest HART command and its answer, 255 bytes each, take 5 seconds on the line. A disturbed one is sent up to
/// three times. A channel that needs longer has lost the request.
constexpr std::chrono::milliseconds longestAnswer = 15s;

/// This named value is stored with the instance, as it may be renamed long after it was loaded.
constexpr std::u16string_view tagGivenItem = u"IsTagGiven";

} // namespace

CDevice::CDevice(CDTMBaseImpl& instance)
    : m_instance(instance), m_provider(instance.GetStatus(), instance.GetFrameInterfaces()), m_hartAccess(m_provider)
{
}

void CDevice::CreateModel(std::u16string_view devicePicture)
{
    const CHartBaseLibraryInterfaces library{m_instance.GetNotification(),       m_instance.GetStatus(),
                                             m_instance.GetContainerServices(),  m_instance.GetUIManager(),
                                             m_instance.GetPersistenceManager(), m_hartAccess};
    auto model = std::make_unique<CHARTDeviceModel>(library, OfflineControl, OnlineControl);
    model->Initialize(CreateInitializers(*model));
    model->GetUIService().SetDevicePicture(devicePicture);
    model->GetUIService().SetMaxValueAge(std::int32_t{DefaultMaxValueAge.count()});

    IVirtualMemory& online = model->GetParameters().GetVirtualMemory(DataSetId::Online);
    online.AddControlKey(ObserveControl);
    // The connection already uses this address, so it is neither read from the device nor written to it.
    online.GetPrimitiveParameter(ParameterIds::polling_address).SetPrimaryFlag(false);
    m_model = std::move(model);

    m_documentation.emplace(m_instance, *m_model);
    m_documentation->RegisterLayoutDocumentation(OfflineFunction, DataSetId::Offline, u"Offline UI");
    m_documentation->RegisterLayoutDocumentation(OnlineFunction, DataSetId::Online, u"Online UI");
}

IDeviceModel& CDevice::GetModel()
{
    if (!m_model)
        throw CBaseException(ErrorCode::NotInitialized);
    return *m_model;
}

CDocumentationService& CDevice::GetDocumentationService()
{
    GetModel();
    return *m_documentation;
}

void CDevice::NameAfterType(const Text& deviceTypeName)
{
    m_deviceTypeName = deviceTypeName;
    m_tag.SetValue(deviceTypeName);
    m_instance.GetPersistenceManager().GetRepository().SetItem(tagGivenItem, false);
}

void CDevice::SetGivenTag(const Text& tag)
{
    if (tag == m_tag.GetValue())
        return;
    Rename(tag);
    // Without a name, nothing was given that could replace the device's.
    const auto bytes = TrimLeft(tag).empty() ? std::nullopt : EncodeTag();
    if (bytes && bytes != GetStoredTag().GetRawValue()) {
        SetTagGiven(true);
        StoreGivenTag();
    }
}

void CDevice::SetTypedTag(const Text& tag)
{
    SetTagGiven(false);
    Rename(tag);
}

void CDevice::Rename(const Text& name)
{
    m_tag.SetValue(name);
    CPrimitiveParameter& stored = GetStoredTag();
    if (!IsTagGiven() || EncodeTag() == stored.GetRawValue())
        return;
    SetTagGiven(false);
    // A loaded instance would take any other bytes for a known tag.
    GetDataSet(DataSetId::Offline).SetParameterRawValue(ParameterIds::tag, ValueBytes(stored.GetSize()));
    stored.ForgetValue();
}

void CDevice::NoteUploadedTag()
{
    const Text name = m_tag.GetValue();
    const bool isNameUsable = !name.IsEmpty() && name != m_deviceTypeName && EncodeTag();
    SetTagGiven(isNameUsable && GetStoredTag().GetEngineeringValue(ImageView::Stored).empty());
}

void CDevice::StoreGivenTag()
{
    if (const auto bytes = IsTagGiven() ? EncodeTag() : std::nullopt)
        GetDataSet(DataSetId::Offline).SetParameterRawValue(ParameterIds::tag, *bytes);
}

bool CDevice::IsTagGiven() const
{
    return m_instance.GetPersistenceManager().GetRepository().GetItem(tagGivenItem) == Variant(true);
}

void CDevice::SetTagGiven(bool isGiven)
{
    if (isGiven != IsTagGiven()) // Otherwise, the frame would be asked to save for nothing.
        m_instance.GetPersistenceManager().GetRepository().SetItem(tagGivenItem, isGiven);
}

CPrimitiveParameter& CDevice::GetStoredTag()
{
    return GetDataSet(DataSetId::Offline).GetPrimitiveParameter(ParameterIds::tag);
}

std::optional<ValueBytes> CDevice::EncodeTag()
{
    return dynamic_cast<const CStringParameter&>(GetStoredTag()).Encode(m_tag.GetValue());
}

void CDevice::LinkSlaveAddressWithDeviceModel()
{
    LogFailure(m_instance.GetStatus(), SourceLocation(), [this] {
        const std::uint8_t address = m_slaveAddress.GetSlaveAddress();
        m_address = address;
        for (const DataSetId id : {DataSetId::Offline, DataSetId::Online}) {
            // Commits only this value, as the user may be editing others.
            CValueWrapper& value =
                GetDataSet(id).GetPrimitiveParameter(ParameterIds::polling_address).GetValueWrapper();
            value.StoreNumber(address);
        }
    });
}

bool CDevice::IsCommunicationSet() const
{
    return IsCommunicationSetState(m_instance.GetStatus().GetState());
}

void CDevice::SetCommunication()
{
    m_identity = DeviceIdentity::Unchecked;
    m_toldIdentity = DeviceIdentity::Unchecked;
    m_isCheckPending = false;
    GetModel().GetOnlineConsistencyService().MarkInconsistent();
    GetModel().GetCommunicationService().GetOptimizer().Reset();
    m_provider.Initialize();
    m_address = m_slaveAddress.GetSlaveAddress();
    m_hartAccess.SetConnectParameters({.tag = m_tag.GetValue(), .shortAddress = m_address});
}

void CDevice::LeaveFormerAddress()
{
    if (m_hartAccess.GetConnectParameters().shortAddress == m_address)
        return;
    if (m_hartAccess.IsConnected())
        PrepareToLeave();
    CloseConnection();
    ForgetDevice();
    ForgetFailedCheck();
    m_toldIdentity = DeviceIdentity::Unchecked;
    m_hartAccess.SetConnectParameters({.tag = m_tag.GetValue(), .shortAddress = m_address});
}

void CDevice::CloseConnection()
{
    if (!m_hartAccess.IsConnected())
        return;
    try {
        m_hartAccess.Disconnect(longestAnswer);
    } catch (...) {
        LogCurrentException(m_tag.GetValue());
        m_hartAccess.Abort();
    }
}

void CDevice::AbortWhenSilent()
{
    if (m_hartAccess.GetWaitingTime() > longestAnswer)
        m_hartAccess.Abort();
}

void CDevice::TerminateCommunication()
{
    m_provider.Terminate();
}

void CDevice::CheckDeviceIdentity()
{
    IControlNotifier& controls = m_instance.GetUIManager();
    // This locks the windows. While the user knows of a failure, they repeat the check every few seconds.
    if (m_toldIdentity == DeviceIdentity::Unchecked)
        controls.NotifyAllControls(UpdateCode::IdentityCheckStarted, {});
    IIdentificationService& identification = GetModel().GetIdentificationService();
    const bool isExpected = identification.IsExpectedDeviceTypeConnected();
    const DeviceIdentity found = isExpected                              ? DeviceIdentity::Expected
                                 : identification.HasOtherTypeAnswered() ? DeviceIdentity::Other
                                                                         : DeviceIdentity::Missing;
    m_identity = found;
    NotifyOfIdentity();
    if (isExpected)
        return;
    const bool isWanted = m_isWantedByUser.exchange(false);
    if (BeginTellingUser(found))
        ReportFailedCheck(found, isWanted);
    CloseConnection();
}

void CDevice::NotifyOfIdentity()
{
    m_instance.GetUIManager().NotifyAllControls(UpdateCode::IdentityCheckFinished, IsIdentified() ? u"1" : u"2");
}

void CDevice::ReportFailedCheck(DeviceIdentity found, bool isWanted)
{
    LogFailure(m_instance.GetStatus(), SourceLocation(), [&] {
        // Nobody looks for the device while a dialog is open. So it needs a user who is there to close it.
        if (!isWanted) {
            // A method that has left the device in a test mode has already said that the device doesn't answer.
            if (found == DeviceIdentity::Other || !MustRestore())
                m_instance.GetNotification().SignalError(
                    GetModel().GetIdentificationService().GetIdentificationError());
            return;
        }
        CUserDialog(m_instance.GetContainerServices())
            .ShowDialog(Fdt::MessageType::Stop, GetLanguageText(TextKey{u"DTMCOREIMPL_DEVICE_IDENTITY_DLG_TITLE"}),
                        GetModel().GetIdentificationService().GetIdentificationError());
    });
}

bool CDevice::IsExpectedDevice()
{
    IIdentificationService& identification = GetModel().GetIdentificationService();
    if (!m_hartAccess.IsConnected())
        ForgetDevice();
    else if (identification.IsDeviceLost() || !identification.IsDeviceKept())
        ForgetIdentity(); // Its values stay known if it is still the same.
    if (m_identity == DeviceIdentity::Unchecked) {
        CheckDeviceIdentity();
        if (IsIdentified())
            ContinueRestoring();
    }
    ForgetExchangedDevice();
    return IsIdentified();
}

void CDevice::ForgetExchangedDevice()
{
    if (GetModel().GetIdentificationService().TakeExchange())
        ForgetFormerDevice();
}

bool CDevice::IsExpectedDevice(int exchangeCount)
{
    if (!IsExpectedDevice())
        return false;
    if (exchangeCount == m_exchangeCount)
        return true;
    m_instance.GetNotification().SignalError(GetLanguageText(TextKey{u"ERROR_DEVICE_EXCHANGED"}));
    return false;
}

bool CDevice::MustRestore()
{
    return GetModel().GetMethodEnvironment().restorer.IsAnythingLeft();
}

void CDevice::ContinueRestoring()
{
    if (IsCommunicationSet())
        GetModel().GetMethodEnvironment().restorer.Continue();
}

void CDevice::PrepareToLeave()
{
    ContinueRestoring();
    if (IsCommunicationSet())
        WarnOfFixedSetpoint();
}

void CDevice::WarnOfFixedSetpoint()
{
    const IVirtualMemory& online = GetDataSet(DataSetId::Online);
    if (!IsSetpointSimulated(online))
        return;
    // The device may have restarted or been exchanged, or somebody else may have released the setpoint.
    const std::optional<bool> isSimulating = AskWhetherSimulating();
    if (IsSetpointSimulated(online) && isSimulating != false)
        m_instance.GetNotification().SignalError(GetLanguageText(
            isSimulating.has_value() ? TextKey{u"SETPOINT_STAYS_FIXED"} : TextKey{u"SETPOINT_MAY_STAY_FIXED"}));
}

std::optional<bool> CDevice::AskWhetherSimulating()
{
    ForgetFailedCheck();
    BeginTellingUser(DeviceIdentity::Other); // The warning is all that the user needs to know of this device.
    return LogFailure(m_instance.GetStatus(), SourceLocation(), [this]() -> std::optional<bool> {
        if (!IsExpectedDevice())
            return std::nullopt;
        const HartResponse response =
            GetModel().GetCommunicationService().ExecuteCommandWithResponse(ReadAdditionalStatus);
        constexpr std::size_t standardizedStatus = 8;
        if (!response.status.IsSuccess() || response.data.size() <= standardizedStatus)
            return std::nullopt;
        return (response.data[standardizedStatus] & variableSimulated) != 0;
    });
}

void CDevice::ForgetFormerDevice()
{
    IVirtualMemory& online = GetDataSet(DataSetId::Online);
    // What the user has typed was meant for the former device. It goes before the exchange counts, or an order for the
    // next device could still take it along.
    const bool hasEntries = !online.GetEditedParameterIds().empty();
    if (hasEntries)
        online.CancelEdit();
    ++m_exchangeCount;
    // Tests are recorded in a folder that is named after the id, even before it is read.
    CPrimitiveParameter& id = online.GetPrimitiveParameter(ParameterIds::device_id);
    id.SetRawValue(ValueBytes(id.GetSize()));
    // The values themselves stay, since the name of the instance follows the tag. But nobody uses them any more.
    online.ForgetDeviceValues();
    online.RunUpdaters();
    GetModel().GetOnlineConsistencyService().MarkInconsistent();
    m_isDeviceIdKnown = false;
    // A window then asks at once whether the device must be checked.
    m_instance.GetUIManager().NotifyAllControls(UpdateCode::DeviceExchanged, {});
    if (hasEntries)
        m_instance.GetNotification().SignalError(GetLanguageText(TextKey{u"DTMCOREIMPL_EDITS_OF_FORMER_DEVICE"}));
}

bool CDevice::EnsureConsistentOnlineData()
{
    IOnlineConsistencyService& consistency = GetModel().GetOnlineConsistencyService();
    const bool isExpected = IsExpectedDevice();
    if (isExpected && !m_isDeviceIdKnown)
        ReadDeviceId();
    if (isExpected && !consistency.IsConsistent()) {
        m_isReading = true;
        if (!consistency.CreateConsistentOnlineDataSet())
            m_identity = DeviceIdentity::Unchecked; // Another device may answer next time.
        EndCheck();
    }
    if (IsIdentified()) {
        m_isWantedByUser = false;
        m_toldIdentity = DeviceIdentity::Unchecked;
    }
    return IsIdentified();
}

/// Tests are recorded in a folder that is named after the id.
void CDevice::ReadDeviceId()
{
    LogFailure(m_instance.GetStatus(), SourceLocation(), [this] {
        m_isDeviceIdKnown = GetModel().GetCommunicationService().ReadParameter(ParameterIds::device_id);
    });
}

void CDevice::EndCheck()
{
    const std::lock_guard lock(m_cancelLock);
    m_isReading = false;
    m_isCheckPending = false;
    GetModel().GetOnlineConsistencyService().ForgetCancel();
}

void CDevice::CancelReading()
{
    IOnlineConsistencyService& consistency = GetModel().GetOnlineConsistencyService();
    const std::lock_guard lock(m_cancelLock);
    const bool isAboutToRead = m_isCheckPending.exchange(false) && !consistency.IsConsistent();
    if (isAboutToRead || m_isReading)
        consistency.Cancel();
}

bool CDevice::IsIdentityCheckNeeded()
{
    return !m_hartAccess.IsConnected() || !IsIdentified() || GetModel().GetIdentificationService().IsDeviceLost();
}

bool CDevice::IsConsistencyUploadNeeded()
{
    return !m_hartAccess.IsConnected() || !GetModel().GetOnlineConsistencyService().IsConsistent();
}

void CDevice::ForgetDevice()
{
    GetModel().GetOnlineConsistencyService().MarkInconsistent();
    ForgetIdentity();
}

void CDevice::ForgetIdentity()
{
    DeviceIdentity expected = DeviceIdentity::Expected;
    m_identity.compare_exchange_strong(expected, DeviceIdentity::Unchecked);
}

void CDevice::LetUserTryAgain()
{
    m_isWantedByUser = true;
    m_toldIdentity = DeviceIdentity::Unchecked;
    ForgetFailedCheck();
}

bool CDevice::BeginTellingUser(DeviceIdentity found)
{
    const DeviceIdentity told = m_toldIdentity;
    if (told == found || told == DeviceIdentity::Other)
        return false;
    m_toldIdentity = found;
    return true;
}

void CDevice::ForgetFailedCheck()
{
    for (DeviceIdentity failure : {DeviceIdentity::Missing, DeviceIdentity::Other})
        m_identity.compare_exchange_strong(failure, DeviceIdentity::Unchecked);
}

void CDevice::StoreTransferredValues(const ITransferService& transfer)
{
    const IVirtualMemory& offline = GetDataSet(DataSetId::Offline);
    for (const std::int32_t id : transfer.GetParameterIds())
        GetDataSet(DataSetId::Online).SetParameterRawValue(id, offline.GetPrimitiveParameter(id).GetRawValue());
}

void CDevice::ForgetTransferredValues(const ITransferService& transfer)
{
    for (const std::int32_t id : transfer.GetParameterIds())
        GetDataSet(DataSetId::Online).GetPrimitiveParameter(id).ForgetValue();
}
