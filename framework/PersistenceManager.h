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
/// To change stored data, take the lock, make the changes, publish them, and release the lock. Without the lock,
/// nothing may be changed. Publishing renews the image of the instance and asks the frame to save; the frame then gets
/// that image. Any thread may use it.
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

    /// Objects are stored in the order in which they were added.
    void AddPersistentObject(IPersistence& object);
    /// Returns the named values that are stored with the instance.
    IRepository& GetRepository() { return m_repository; }

    // These throw when they fail.

    /// When the stream can't be read, the instance stays as it was.
    void Load(IStream& stream);
    void Save(IStream& stream, bool clearDirty);

    /// Returns whether there is something that the frame has not saved yet.
    bool IsDirty() const { return m_isDirty; }
    /// Makes the next `Publish` ask the frame to save, even when the image is up to date.
    void SetDirty() { m_isDirty = true; }
    std::uint32_t GetSizeMax() const { return m_imageSize; }

    /// A lock may be taken several times; the frame is asked for the first one only.
    bool LockDataSet();
    /// When there are unsaved changes, the frame is asked to save, and its lock is released after that.
    void UnlockDataSet() noexcept;
    /// Releases the frame's lock, however often it was taken. Call it while the frame can still be reached.
    void ReturnLock() noexcept;
    /// Call it when the frame reports that the data set was locked or unlocked. `LockDataSet` is refused while somebody
    /// else holds the lock. A report about our own lock changes nothing.
    void SetDataSetLocked(bool locked);

    /// Needs the lock when the frame is to save. When the instance can't be written, the frame is told, the last image
    /// stays, and the failure is thrown.
    void Publish() override { Publish(Serialise::WhenChanged); }
    void Publish(Serialise serialise, SaveRequest request = SaveRequest::Send);

private:
    /// Holds what was read from a stream.
    struct StoredInstance;

    void ReadFrom(const ComPtr<IStream>& stream);
    bool PrepareFor(const CDeviceType& deviceType);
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

    /// This is held while the instance is written or loaded, and protects the members up to `m_imageState`.
    Threading::CLogicalThreadLock m_dataLock;
    CRepository m_repository;
    std::vector<IPersistence*> m_objects;
    /// The frame gets this image when it saves. It is replaced as a whole, so a failure leaves the last good one.
    ComPtr<IStream> m_image = CreateMemoryStream();
    std::atomic<std::uint32_t> m_imageSize = 0;
    enum class ImageState
    {
        /// Everything that the image lacks is marked as changed.
        Normal,
        /// The image also lacks changes that are no longer marked.
        Outdated,
        /// The instance could not be written.
        Failed
    };
    ImageState m_imageState = ImageState::Normal;

    /// This is also held while the frame locks or unlocks the data set, and while it is asked to save.
    Threading::CLogicalThreadLock m_lock;
    std::uint32_t m_lockCount = 0;
    bool m_isAskingForLock = false;
    bool m_isUnlockDeferred = false;
    bool m_isLockedByOthers = false;
};
