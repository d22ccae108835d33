#pragma once

#include "framework/DTMBaseCallback.h"
#include "interfaces/InstanceStorage.h"
#include "interfaces/Persistence.h"
#include "platform/com/Stream.h"
#include "runtime/LogicalThreadLock.h"
#include "runtime/Repository.h"

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

class CDeviceType;
class CStreamWrapper;
class CInternalPersistenceAdapter;
class IContainerServices;
class IDTMNotification;
class IDTMStatus;

/// Stores and loads an instance, and keeps the lock on its data set.
///
/// Whoever changes stored data takes the lock, changes, publishes, and gives the lock back; without the lock, nothing
/// may be changed. Publishing renews the image of the instance and asks the frame to save; the frame then gets that
/// image. Any thread may use it.
class CPersistenceManager : public IInstanceStorage
{
public:
    enum class SaveRequest
    {
        Send,
        None
    };
    enum class Serialise
    {
        WhenChanged,
        Always
    };

    CPersistenceManager(IDTMStatus& status, IDTMNotification& notification, IContainerServices& container,
                        IDTMBaseCallback& callback, CInternalPersistenceAdapter& adapter);
    ~CPersistenceManager();

    /// The order in which parts are added is their order in the stream.
    void AddPersistentObject(IPersistence& object);
    /// Named values that are stored with the instance.
    IRepository& GetRepository() { return m_repository; }

    // These throw when they fail.

    /// Refuses what it can't read, and leaves the instance as it was.
    void Load(IStream& stream);
    void Save(IStream& stream, bool clearDirty);

    /// Whether there is something that the frame has not saved yet.
    bool IsDirty() const { return m_isDirty; }
    void SetDirty() override { m_isDirty = true; }
    std::uint32_t GetSizeMax() const { return m_imageSize; }

    /// A lock may be taken several times; the frame is asked for the first one only.
    bool LockDataSet();
    /// The frame's lock is kept until it has saved.
    void UnlockDataSet() noexcept;
    /// Releases the frame's lock, whoever holds it. Call it while the frame can still be reached.
    void ReturnLock() noexcept;
    /// The frame reports a lock or its end. The lock of somebody else can't be taken; a report of our own changes
    /// nothing.
    void SetDataSetLocked(bool locked);

    /// Needs the lock when the frame is to save. When the instance can't be written, the frame hears of it, the last
    /// image stays, and the failure is thrown.
    void Publish() override { Publish(Serialise::WhenChanged); }
    void Publish(Serialise serialise, SaveRequest request = SaveRequest::Send);

private:
    /// What a stream holds of an instance.
    struct StoredInstance;

    void ReadFrom(const ComPtr<IStream>& stream);
    bool PrepareFor(CDeviceType& deviceType);
    void ReadObjects(const std::vector<std::u16string>& texts);
    bool WriteTo(const ComPtr<IStream>& stream);

    void RenewImage(Serialise serialise);
    void WriteInstance(CStreamWrapper stream);
    void SetImage(ComPtr<IStream> image, std::uint32_t size);

    bool HoldsLock();
    bool AskForLock();
    void ExecuteUnlock();

    IDTMStatus& m_status;
    IDTMNotification& m_notification;
    IContainerServices& m_container;
    IDTMBaseCallback& m_callback;
    CInternalPersistenceAdapter& m_adapter;

    std::atomic<bool> m_isDirty = true;

    /// Held while the instance is written or loaded, and for all that follows here.
    Threading::CLogicalThreadLock m_dataLock;
    CRepository m_repository;
    std::vector<IPersistence*> m_objects;
    /// What the frame gets when it saves. It is replaced as a whole, so a failure leaves the last good one.
    ComPtr<IStream> m_image = CreateMemoryStream();
    std::atomic<std::uint32_t> m_imageSize = 0;
    enum class ImageState
    {
        /// What the image lacks is marked as changed.
        Normal,
        /// It also lacks changes that are no longer marked.
        Outdated,
        /// The instance could not be written.
        Failed
    };
    ImageState m_imageState = ImageState::Normal;

    /// Held also while the frame locks or unlocks the data set, and while it is asked to save.
    Threading::CLogicalThreadLock m_lock;
    std::uint32_t m_lockCount = 0;
    bool m_isAskingForLock = false;
    bool m_isUnlockDeferred = false;
    bool m_isLockedByOthers = false;
};
