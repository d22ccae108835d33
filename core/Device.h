#pragma once

#include "core/DeviceTag.h"
#include "core/DocumentationService.h"
#include "device_model/HARTDeviceModel.h"
#include "framework/SlaveAddressInfo.h"
#include "framework/hart/CommunicationProviderEx.h"
#include "framework/hart/HartAccessSynchron.h"

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string_view>

class CDTMBaseImpl;

/// Tells what is known of the device at the other end.
enum class DeviceIdentity
{
    Unchecked,
    Expected,
    /// No device has answered the last check.
    Missing,
    /// A device of another type has answered the last check.
    Other,
};

/// Holds all that an instance has of its positioner: the address, the model, and the connection.
class CDevice
{
public:
    explicit CDevice(CDTMBaseImpl& instance);

    CDeviceTag& GetTag() { return m_tag; }
    /// Gives a new instance the name of its device type. That name is never written to a device.
    void NameAfterType(const Text& deviceTypeName);
    /// Takes the tag that the tool has given to the instance. A download writes it to the device, as long as it is the
    /// instance's name.
    void SetGivenTag(const Text& tag);
    /// Names the instance after the tag that the user has stored on the offline page. That tag outlasts the name.
    void SetTypedTag(const Text& tag);
    /// Changes the instance's name. A stored tag that only stood for the former name becomes unknown.
    void Rename(const Text& name);
    /// Call it after a complete upload. If the device has no tag, the next download gives it the instance's name.
    void NoteUploadedTag();
    /// Puts the instance's name into the offline data set, if the tag there stands for it.
    void StoreGivenTag();
    /// Returns the instance's tag as a device stores it, or nothing when no device can.
    std::optional<ValueBytes> EncodeTag();
    CSlaveAddressInfo& GetSlaveAddress() { return m_slaveAddress; }
    void LinkSlaveAddressWithDeviceModel();

    /// Call it once, when the instance gets its device type. Until then, everything that needs the model throws
    /// NotInitialized.
    void CreateModel(std::u16string_view devicePicture);
    bool HasModel() const { return m_model != nullptr; }
    IDeviceModel& GetModel();
    CDocumentationService& GetDocumentationService();
    IVirtualMemory& GetDataSet(DataSetId id) { return GetModel().GetParameters().GetVirtualMemory(id); }

    bool IsCommunicationSet() const;
    /// Call it on the frame's thread when the frame has supplied a channel.
    void SetCommunication();
    /// Ends the connection when the instance has got another address since, so that the next request connects to that.
    /// Call it on the worker thread between two requests, because a method must not go on at another device.
    void LeaveFormerAddress();
    void CloseConnection();
    /// Ends the connection and every wait for an answer.
    void TerminateCommunication();
    /// Makes `EnsureConsistentOnlineData` stop reading, or not begin.
    void CancelReading();
    /// Returns whether the expected device has answered the last check. It asks nobody.
    bool IsIdentified() const { return m_identity == DeviceIdentity::Expected; }
    // Without a connection, nothing is known of the device: another one may answer the next.
    bool IsIdentityCheckNeeded();
    bool IsConsistencyUploadNeeded();
    /// Returns how often the device was replaced by another one. What was meant for a former one must not reach the
    /// next.
    int GetExchangeCount() const { return m_exchangeCount; }
    /// Call it when the connection has ended. A new one may exist before anybody asks for the device, and another
    /// device may answer there.
    void ForgetDevice();
    /// Call it before you queue a request that only runs `EnsureConsistentOnlineData`. Returns false when one is
    /// already waiting.
    bool BeginCheck() { return !m_isCheckPending.exchange(true); }
    void EndCheck();
    /// Tells the windows what the last check has found.
    void NotifyOfIdentity();

    // After a failed check, nobody looks for the device until one of these is called.

    /// Call it when the user does something that needs the device. If it fails again, a dialog tells him. Other
    /// failures are only reported to the frame.
    void LetUserTryAgain();
    /// Call it when a window tries again by itself, or when the device has answered somebody else.
    void ForgetFailedCheck();
    /// Returns whether the user has to be told that the device can't be used. He is told once, and once more when a
    /// device of another type turns up, until he has had the device again or has asked for it.
    bool BeginTellingUser(DeviceIdentity found = DeviceIdentity::Missing);

    /// Aborts the current request when the channel has taken too long to answer it.
    void AbortWhenSilent();

    // Only the worker thread may call these.

    /// Asks the device once for each connection, and again after a lost answer or a long rest. The user is told when it
    /// is not the expected one or doesn't answer.
    bool IsExpectedDevice();
    /// Does the same for a procedure that the user has started after this many exchanges. It must not begin in the next
    /// device, and he is told so.
    bool IsExpectedDevice(int exchangeCount);
    /// Does the same, and reads the online data set unless that has been done.
    bool EnsureConsistentOnlineData();
    /// Gives up what belongs to the former device when another one has answered since. It asks nobody.
    void ForgetExchangedDevice();
    /// Stores in the online data set what a completed transfer has read or written.
    void StoreTransferredValues(const ITransferService& transfer);
    /// Call it after an incomplete download: the device may have taken some of the values.
    void ForgetTransferredValues(const ITransferService& transfer);
    /// Returns whether a method has left a device in a state that must end, such as a test mode.
    bool MustRestore();
    /// Ends that state if the device can be reached.
    void ContinueRestoring();
    /// Does the same for the last time before the connection ends, and warns the user of a setpoint that stays fixed.
    void PrepareToLeave();

private:
    /// Returns whether the tag of the offline data set only stands for the instance's name.
    bool IsTagGiven() const;
    void SetTagGiven(bool isGiven);
    CPrimitiveParameter& GetStoredTag();
    void CheckDeviceIdentity();
    void ReportFailedCheck(DeviceIdentity found, bool isWanted);
    void ForgetIdentity();
    void ReadDeviceId();
    void ForgetFormerDevice();
    void WarnOfFixedSetpoint();
    /// Returns whether the device says that it simulates a value, or nothing when it doesn't tell.
    std::optional<bool> AskWhetherSimulating();

    CDTMBaseImpl& m_instance;
    std::atomic<DeviceIdentity> m_identity = DeviceIdentity::Unchecked;
    /// Tells whether the user waits for the result of the next check.
    std::atomic<bool> m_isWantedByUser = false;
    /// What the user was last told of the device, or `Unchecked` if he doesn't know of any failure.
    std::atomic<DeviceIdentity> m_toldIdentity = DeviceIdentity::Unchecked;
    std::atomic<int> m_exchangeCount = 0;
    std::atomic<bool> m_isCheckPending = false;
    std::atomic<bool> m_isReading = false;
    /// Tells whether the id of the device that was identified last has been read.
    bool m_isDeviceIdKnown = false;
    /// Ensures that a cancel never arrives after the check that it is meant for.
    std::mutex m_cancelLock;
    CDeviceTag m_tag;
    Text m_deviceTypeName;
    CSlaveAddressInfo m_slaveAddress;
    /// The worker thread reads it here, as the frame's thread may be writing `m_slaveAddress`.
    std::atomic<std::uint8_t> m_address = 0;
    CCommunicationProviderEx m_provider;
    CHartAccessSynchron m_hartAccess;
    std::unique_ptr<CHARTDeviceModel> m_model;
    std::optional<CDocumentationService> m_documentation;
};
