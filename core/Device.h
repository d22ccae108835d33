#pragma once

#include "core/DocumentationService.h"
#include "device_model/HARTDeviceModel.h"
#include "framework/SlaveAddressInfo.h"
#include "framework/StringObject.h"
#include "framework/hart/CommunicationProviderEx.h"
#include "framework/hart/HartAccessSynchron.h"

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string_view>

class CDTMBaseImpl;

/// What is known of the device at the other end.
enum class DeviceIdentity
{
    Unchecked,
    Expected,
    /// Another one, or none that answers.
    Other,
};

/// The positioner of an instance: its address, its model, and the connection to it.
class CDevice
{
public:
    explicit CDevice(CDTMBaseImpl& instance);

    CStringObject& GetTag() { return m_tag; }
    CSlaveAddressInfo& GetSlaveAddress() { return m_slaveAddress; }
    void LinkSlaveAddressWithDeviceModel();

    /// Once, when the instance gets its device type. All below needs it, and throws NotInitialized without.
    void CreateModel(std::u16string_view devicePicture);
    bool HasModel() const { return m_model != nullptr; }
    IDeviceModel& GetModel();
    CDocumentationService& GetDocumentationService();
    IVirtualMemory& GetDataSet(DataSetId id) { return GetModel().GetParameters().GetVirtualMemory(id); }

    bool IsCommunicationSet() const;
    /// On the frame's thread, when the frame has given the channel.
    void SetCommunication();
    void CloseConnection();
    /// Ends the connection and every wait for an answer.
    void TerminateCommunication();
    /// Ends an `EnsureConsistentOnlineData` that reads, or is about to.
    void CancelReading();
    /// Without a connection, nothing is known of the device: another one may answer the next.
    void ForgetLostConnection();
    /// The same when the connection has just ended. Some reconnect before anybody asks.
    void ForgetDevice();
    /// Whoever queues a request whose only purpose is `EnsureConsistentOnlineData` says so; false when one waits
    /// already.
    bool BeginCheck() { return !m_isCheckPending.exchange(true); }
    void EndCheck();
    /// The user wants to try again after another device was found.
    void ForgetOtherDevice();
    /// Ends what is under way, which then fails, when the channel has owed an answer for too long.
    void AbortWhenSilent();

    // For the worker thread.

    /// Asks the device once for each connection. The user hears of one that is not the expected, or doesn't answer.
    bool IsExpectedDevice();
    /// The same, and reads its online data set when that has not been done yet.
    bool EnsureConsistentOnlineData();
    /// Copies the offline data set, which a transfer has made equal to the device.
    void CopyOfflineToOnlineData();

    std::atomic<DeviceIdentity> identity = DeviceIdentity::Unchecked;

private:
    void CheckDeviceIdentity();
    void ReadDeviceId();

    CDTMBaseImpl& m_instance;
    std::atomic<bool> m_isCheckPending = false;
    std::atomic<bool> m_isReading = false;
    /// That of the device that was identified last.
    bool m_isDeviceIdKnown = false;
    /// So that a cancel never comes after the end of what it is to stop.
    std::mutex m_cancelLock;
    CStringObject m_tag;
    CSlaveAddressInfo m_slaveAddress;
    CCommunicationProviderEx m_provider;
    CHartAccessSynchron m_hartAccess;
    std::unique_ptr<CHARTDeviceModel> m_model;
    std::optional<CDocumentationService> m_documentation;
};
