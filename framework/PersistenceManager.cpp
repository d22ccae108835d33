#include "framework/PersistenceManager.h"

#include "framework/DeviceType.h"
#include "framework/InternalPersistenceAdapter.h"
#include "framework/LogFailure.h"
#include "interfaces/ContainerServices.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Utf8.h"
#include "runtime/StreamWrapper.h"

#include <algorithm>
#include <optional>
#include <utility>

using Threading::CScopedLock;

namespace {

constexpr std::u16string_view streamIdentifier = u"786733B6-1A38-4008-8279-35199C31106C";

/// A stream of a later version is read like one of this version.
constexpr std::uint32_t currentVersion = 4;

// These are the first versions that contain each part. Version 0 doesn't even have a header.
constexpr std::uint32_t withDataSetState = 2;
constexpr std::uint32_t withModifiedInDevice = 3;
constexpr std::uint32_t withRepository = 4;

/// Throws when the stream has ended. `ReadString` alone would return an empty text then.
std::u16string ReadText(CStreamWrapper& stream)
{
    stream.StoreSeekPointer();
    stream.ReadDWORD();
    stream.RestoreSeekPointer();
    try {
        return stream.ReadString();
    } catch (const std::exception& error) {
        throw CBaseException(SourceLocation(u"CPersistenceManager::ReadText"), ErrorCode::StreamError,
                             FromUtf8(error.what()));
    }
}

struct Header
{
    std::uint32_t version = 0;
    std::uint32_t objectCount = 0;
};

Header ReadHeader(CStreamWrapper& stream)
{
    CStreamWrapper start = stream;
    start.StoreSeekPointer();
    try {
        if (stream.ReadString() == streamIdentifier)
            return {.version = stream.ReadDWORD(), .objectCount = stream.ReadDWORD()};
    } catch (const std::exception&) {
        // This is not a header.
    }
    start.RestoreSeekPointer();
    return {};
}

/// Returns the bytes of one instance. The stream may contain more, and is positioned behind these bytes afterwards.
ComPtr<IStream> ReadImage(const ComPtr<IStream>& stream, std::uint32_t start, std::uint32_t size)
{
    const ComPtr<IStream> image = CreateMemoryStream();
    ThrowIfFailed(stream->Seek(start, IStream::Origin::Start, nullptr));
    if (CopyStreamBytes(stream, image, size) != size)
        throw CBaseException(SourceLocation(u"CPersistenceManager::ReadImage"), ErrorCode::StreamError);
    return image;
}

void SignalEvent(IDTMBaseCallback& callback, const IDTMStatus& status, StatusChange event)
{
    LogFailure(status, SourceLocation(u"CPersistenceManager::SignalEvent"),
               [&] { callback.Callback_OnStatusChanged(event); });
}

/// Signals the end of a step, also when it fails.
class EndSignal
{
public:
    EndSignal(IDTMBaseCallback& callback, const IDTMStatus& status, StatusChange event)
        : m_callback(callback), m_status(status), m_event(event)
    {
    }
    ~EndSignal() { SignalEvent(m_callback, m_status, m_event); }
    EndSignal(const EndSignal&) = delete;
    EndSignal& operator=(const EndSignal&) = delete;

private:
    IDTMBaseCallback& m_callback;
    const IDTMStatus& m_status;
    StatusChange m_event;
};

} // namespace

struct CPersistenceManager::StoredInstance
{
    explicit StoredInstance(CStreamWrapper& stream);

    Header header;
    std::u16string deviceType;
    std::optional<Fdt::DataSetState> dataSetState;
    std::optional<bool> isModifiedInDevice;
    /// The named values begin here.
    std::optional<std::uint32_t> repository;
    /// Holds the texts of the registered objects.
    std::vector<std::u16string> objects;
    /// The instance ends at `ends[n]` when n of the texts belong to it.
    std::vector<std::uint32_t> ends;

private:
    void ReadObject(CStreamWrapper& stream);
};

CPersistenceManager::StoredInstance::StoredInstance(CStreamWrapper& stream)
    : header(ReadHeader(stream)), deviceType(ReadText(stream))
{
    if (header.version >= withDataSetState) {
        const auto state = static_cast<Fdt::DataSetState>(stream.ReadDWORD());
        if (state < Fdt::DataSetState::Default || state > Fdt::DataSetState::AllDataLoaded)
            throw CBaseException(SourceLocation(u"CPersistenceManager::LoadFromStream"), ErrorCode::StreamError);
        dataSetState = state;
    }
    if (header.version >= withModifiedInDevice)
        isModifiedInDevice = stream.ReadDWORD() != 0;
    if (header.version >= withRepository) {
        repository = stream.StoreSeekPointer();
        CRepository().Load(stream);
    }
    ends.push_back(stream.StoreSeekPointer());

    if (header.version > 0) {
        for (std::uint32_t i = 0; i < header.objectCount; ++i)
            ReadObject(stream);
        return;
    }
    // Only the instance knows how many there are, once it has its device type.
    try {
        for (;;)
            ReadObject(stream);
    } catch (const CBaseException&) {
        // The stream has ended, or goes on with data that isn't ours.
    }
}

void CPersistenceManager::StoredInstance::ReadObject(CStreamWrapper& stream)
{
    objects.push_back(ReadText(stream));
    ends.push_back(stream.StoreSeekPointer());
}

CPersistenceManager::CPersistenceManager(IDTMStatus& status, IDTMNotification& notification,
                                         IContainerServices& container, IDTMBaseCallback& callback,
                                         CInternalPersistenceAdapter& adapter)
    : m_status(status), m_notification(notification), m_container(container), m_callback(callback), m_adapter(adapter)
{
}

CPersistenceManager::~CPersistenceManager()
{
    if (m_lockCount != 0) {
        GetLogger().Log(LogLevel::Error, m_status.GetTag(), SourceLocation(), u"Missing UnlockDataSet!");
    }
}

void CPersistenceManager::AddPersistentObject(IPersistence& object)
{
    if (std::ranges::find(m_objects, &object) == m_objects.end())
        m_objects.push_back(&object);
}

void CPersistenceManager::Load(IStream& stream)
try {
    const EndSignal end(m_callback, m_status, StatusChange::EndImport);
    ReadFrom(ComPtr<IStream>(&stream));
} catch (...) {
    throw CaptureCurrentException();
}

/// Reads everything before it changes anything.
void CPersistenceManager::ReadFrom(const ComPtr<IStream>& stream)
{
    CStreamWrapper source(stream);
    source.FindInitialReadPosition();
    const std::uint32_t start = source.StoreSeekPointer();
    StoredInstance stored(source);
    const CDeviceType deviceType(stored.deviceType, &m_status);
    const bool isFirstLoad = PrepareFor(deviceType);
    SignalEvent(m_callback, m_status, StatusChange::BeginImport);

    const CScopedLock lock(&m_dataLock);
    if (stored.header.version == 0 && stored.objects.size() < m_objects.size())
        throw CBaseException(ErrorCode::StreamError);
    stored.objects.resize(std::min(stored.objects.size(), m_objects.size()));
    const std::uint32_t size = stored.ends[stored.objects.size()] - start;
    const ComPtr<IStream> image = ReadImage(stream, start, size);
    ReadObjects(stored.objects);

    if (stored.repository) {
        image->Seek(*stored.repository - start, IStream::Origin::Start, nullptr);
        CStreamWrapper reader(image);
        m_repository.Load(reader);
    }
    m_adapter.AdoptDeviceType(deviceType);
    if (stored.dataSetState)
        m_adapter.SetDataSetState(*stored.dataSetState);
    if (stored.isModifiedInDevice)
        m_adapter.SetModifiedInDevice(*stored.isModifiedInDevice);
    m_adapter.ClearDirty();

    SetImage(image, size);
    m_isDirty = !isFirstLoad;
}

/// Returns whether the instance had no device type before.
bool CPersistenceManager::PrepareFor(const CDeviceType& deviceType)
{
    const SourceLocation location(u"CPersistenceManager::PrepareFor");
    if (!m_callback.Callback_IsDeviceTypeSupported(deviceType))
        throw CBaseException(location, ErrorCode::DeviceTypeNotSupported);
    if (!m_adapter.IsDeviceTypeEmpty())
        return false;
    if (m_status.GetState() == DtmState::Zombie)
        throw CBaseException(location, ErrorCode::RejectedByStateMachine, u"Reload in state Zombie not allowed!");
    m_callback.Callback_InitNew(deviceType);
    return true;
}

/// When an object refuses its text, the objects before it get their former texts back.
void CPersistenceManager::ReadObjects(const std::vector<std::u16string>& texts)
{
    std::vector<std::u16string> former;
    try {
        for (std::size_t i = 0; i < texts.size(); ++i) {
            former.push_back(m_objects[i]->WriteToXML());
            m_objects[i]->ReadFromXML(texts[i]);
            m_objects[i]->ClearDirty();
        }
    } catch (...) {
        m_imageState = ImageState::Outdated;
        for (std::size_t i = 0; i < former.size(); ++i) {
            LogFailure(m_status, SourceLocation(), [&] { m_objects[i]->ReadFromXML(former[i]); });
        }
        throw;
    }
}

void CPersistenceManager::SetImage(ComPtr<IStream> image, std::uint32_t size)
{
    m_image = std::move(image);
    m_imageSize = size;
    m_imageState = ImageState::Normal;
}

void CPersistenceManager::Save(IStream& stream, bool clearDirty)
try {
    const EndSignal end(m_callback, m_status, StatusChange::EndExport);
    SignalEvent(m_callback, m_status, StatusChange::BeginExport);
    const bool wasDirty = clearDirty && m_isDirty.exchange(false);
    bool isComplete = false;
    try {
        isComplete = WriteTo(ComPtr<IStream>(&stream));
    } catch (...) {
        if (wasDirty)
            SetDirty();
        throw;
    }
    if (wasDirty && isComplete)
        m_notification.SignalParameterChanged();
    else if (wasDirty)
        SetDirty();

    const CScopedLock lock(&m_lock);
    if (m_isUnlockDeferred)
        ExecuteUnlock();
    if (!isComplete) {
        throw CBaseException(ErrorCode::StreamError,
                             u"The instance could not be written; this is its last good image.");
    }
} catch (...) {
    throw CaptureCurrentException();
}

/// Returns false when the image is an old one, because the instance could not be written since.
bool CPersistenceManager::WriteTo(const ComPtr<IStream>& stream)
{
    const CScopedLock lock(&m_dataLock);
    CStreamWrapper(m_image).ResetSeekPointer();
    if (CopyStreamBytes(m_image, stream, m_imageSize) != m_imageSize)
        throw CBaseException(ErrorCode::StreamError);
    return m_imageState != ImageState::Failed;
}

void CPersistenceManager::Publish(Serialise serialise, SaveRequest request)
{
    const SourceLocation location(u"CPersistenceManager::Publish");
    if (request == SaveRequest::Send && !HoldsLock()) {
        GetLogger().Log(LogLevel::Error, m_status.GetTag(), location, u"Publish was called without having a lock!");
        return;
    }

    try {
        RenewImage(serialise);
    } catch (...) {
        const CBaseException error = CaptureCurrentException(location);
        m_notification.SignalError(CBaseException(location, ErrorCode::StreamError).GetErrorText());
        throw error;
    }
    if (m_isDirty && request == SaveRequest::Send)
        m_notification.SignalSaveRequest();
}

void CPersistenceManager::RenewImage(Serialise serialise)
{
    const CScopedLock lock(&m_dataLock);
    const bool hasChanged = m_imageState != ImageState::Normal || m_adapter.IsDirty() || m_repository.IsDirty() ||
                            std::ranges::any_of(m_objects, &IPersistence::IsDirty);
    if (!hasChanged && serialise == Serialise::WhenChanged)
        return;

    m_isDirty = true; // also when the instance can't be written
    m_imageState = ImageState::Failed;
    const ComPtr<IStream> image = CreateMemoryStream();
    WriteInstance(CStreamWrapper(image));
    SetImage(image, CStreamWrapper::GetDataSizeInBytes(image));
}

/// Clears the mark of each part before it writes it, so that a change made meanwhile is not overlooked.
void CPersistenceManager::WriteInstance(CStreamWrapper stream)
{
    stream.WriteString(streamIdentifier);
    stream.WriteDWORD(currentVersion);
    stream.WriteDWORD(static_cast<std::uint32_t>(m_objects.size()));

    m_adapter.ClearDirty();
    stream.WriteString(m_adapter.GetDeviceTypeXml());
    stream.WriteDWORD(static_cast<std::uint32_t>(m_adapter.GetDataSetState()));
    stream.WriteDWORD(m_adapter.GetModifiedInDevice() ? 1 : 0);

    m_repository.ClearDirty();
    m_repository.Save(stream);

    for (IPersistence* object : m_objects) {
        object->ClearDirty();
        stream.WriteString(object->WriteToXML());
    }
}

bool CPersistenceManager::HoldsLock()
{
    const CScopedLock lock(&m_lock);
    return m_lockCount > 0;
}

void CPersistenceManager::SetDataSetLocked(bool locked)
{
    const CScopedLock lock(&m_lock);
    m_isLockedByOthers = locked && m_lockCount == 0 && !m_isAskingForLock;
}

bool CPersistenceManager::LockDataSet()
{
    const CScopedLock lock(&m_lock);
    if (m_isUnlockDeferred) {
        // The lock is still held, so this only cancels its release.
        m_isUnlockDeferred = false;
        return true;
    }
    if (m_lockCount == 0 && !AskForLock())
        return false;
    ++m_lockCount;
    return true;
}

bool CPersistenceManager::AskForLock()
{
    if (m_isLockedByOthers) {
        GetLogger().Log(LogLevel::Warning, m_status.GetTag(), SourceLocation(),
                        u"Somebody else has locked the data set.");
        return false;
    }
    m_isAskingForLock = true;
    const bool isGranted = m_container.LockDataSet();
    m_isAskingForLock = false;
    return isGranted;
}

void CPersistenceManager::UnlockDataSet() noexcept
{
    LogFailure(m_status, SourceLocation(), [this] {
        const CScopedLock lock(&m_lock);
        if (m_lockCount > 1) {
            --m_lockCount;
        } else if (m_lockCount == 1 && m_isDirty) {
            m_isUnlockDeferred = true;
            m_notification.SignalSaveRequest();
        } else if (m_lockCount == 1) {
            ExecuteUnlock();
        }
    });
}

void CPersistenceManager::ReturnLock() noexcept
{
    LogFailure(m_status, SourceLocation(), [this] {
        const CScopedLock lock(&m_lock);
        if (m_lockCount > 0)
            ExecuteUnlock();
    });
}

void CPersistenceManager::ExecuteUnlock()
{
    // The frame may save within the call below, which must not unlock again.
    m_lockCount = 0;
    m_isUnlockDeferred = false;
    if (!m_container.UnlockDataSet()) {
        const SourceLocation location(u"CPersistenceManager::ExecuteUnlock");
        m_notification.SignalError(CBaseException(location, ErrorCode::DataSetNotUnlockable).GetErrorText());
    }
}
