#pragma once

#include "framework/DTMBaseCallback.h"
#include "interfaces/Persistence.h"
#include "platform/com/Stream.h"

#include <cstdint>
#include <memory>

class CInternalPersistenceAdapter;
class IContainerServices;
class IDTMNotification;
class IDTMStatus;
class IRepository;

/// Stores and loads an instance, and keeps the lock on its data set.
///
/// Whoever changes stored data takes the lock, changes, publishes, and gives the lock back; without the lock he
/// changes nothing. Publishing renews the image of the instance and asks the frame to save; the frame then gets that
/// image. Any thread may use it.
class CPersistenceManager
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
    IRepository& GetRepository();

    void Load(IStream& stream);
    void Save(IStream& stream, bool clearDirty);
    /// Whether there is something that the frame has not saved yet.
    bool IsDirty() const;
    void SetDirty();
    std::uint32_t GetSizeMax() const;

    /// A lock may be taken several times; the frame is asked for the first one only.
    bool LockDataSet();
    /// The frame's lock is kept until it has saved.
    void UnlockDataSet();
    /// The frame reports that somebody holds the lock. Nothing is published meanwhile.
    void SetDataSetLocked(bool locked);

    /// Needs the lock when the frame is to save.
    void Publish(Serialise serialise = Serialise::WhenChanged, SaveRequest request = SaveRequest::Send);

private:
    struct Members;
    std::unique_ptr<Members> m_members;
};
