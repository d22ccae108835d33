#pragma once

#include "frame/FrameHost.h"
#include "interfaces/fdt/Dtm.h"
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "platform/com/Stream.h"

#include <filesystem>
#include <string>

/// Returns the bytes that a file of the instance would hold, or nothing when the driver can't write them. The
/// instance's mark of unsaved changes stays.
std::string GetImage(const ComPtr<IUnknown>& instance);

/// Saves an instance to a file. If that fails, it throws, the old file stays as it was, and the instance still has
/// unsaved changes.
void SaveToFile(const ComPtr<IUnknown>& instance, const std::filesystem::path& file);

/// Describes a function that an instance offers to users.
struct DeviceFunction
{
    std::int32_t id = 0;
    Text name;
    /// It is false while the function can't be used or is already open.
    bool isEnabled = false;
    /// Without a user interface, the function runs by itself.
    bool hasUserInterface = false;
};

/// Returns the document with which a frame calls a function of an instance.
Text MakeFunctionCall(std::int32_t functionId);

/// Takes an instance of a device's driver through its life, as an engineering tool does.
///
/// Each step returns whether the instance has agreed. If the step ends with an event, this must also report success.
/// The instance's questions and messages are in the frame's list of calls.
class Instance
{
public:
    Instance(ComPtr<FrameHost> frame, ComPtr<IDtm> dtm, std::u16string_view systemTag);
    /// Releases the instance if nobody has done so.
    ~Instance();
    Instance(const Instance&) = delete;
    Instance& operator=(const Instance&) = delete;

    /// Throws a `ComError` when the instance lacks the interface.
    template <typename Interface>
    ComPtr<Interface> Get() const
    {
        const auto found = m_dtm.Query<Interface>();
        return found ? found : throw ComError(E_NOINTERFACE);
    }

    // Starts a new instance, which needs a device type next. A stored one already has it.
    bool StartNew();
    bool Load(IStream& stream);
    /// Throws when the file can't be read or holds no instance of this device.
    void LoadFromFile(const std::filesystem::path& file);

    std::vector<Text> GetDeviceTypes() const;
    bool SetDeviceType(const Text& deviceType);
    bool Configure(Fdt::UserLevel userLevel = Fdt::UserLevel::PlanningEngineer);

    bool Connect(IFdtCommunication* channel);
    bool IsConnected() const { return m_isConnected; }
    bool Upload();
    bool Download();
    bool Disconnect();

    // These start and end a transfer without waiting for it. Only one can run at a time.

    bool BeginUpload();
    bool BeginDownload();
    bool IsTransferring() const { return !m_transfer.IsEmpty(); }
    /// Call it when the instance reports the end of the transfer.
    void OnTransferFinished(const Text& invokeId);
    /// Cancels the transfer. The instance then doesn't report its end.
    void CancelTransfer();

    std::vector<DeviceFunction> GetFunctions() const;
    /// Runs a function without a user interface, and returns when it has ended.
    bool CallFunction(std::int32_t functionId);
    /// Starts a function and doesn't wait for its end, which is an event with the returned id. Returns an empty text
    /// when the instance refuses.
    Text BeginFunction(std::int32_t functionId);

    Text GetParameters() const;
    Fdt::DataSetState GetDataSetState() const;
    /// Returns whether something has changed since the instance was saved.
    bool IsDirty() const;
    bool Save(IStream& stream) const;
    /// Disconnects and releases the instance, which can't be used any more.
    bool Release();

private:
    using Transfer = HRESULT (IDtmOnlineParameter::*)(const Text& invokeId, const Text& path, VariantBool* accepted);

    bool SetEnvironment();
    Text NextInvokeId();
    /// Returns the event, or an empty text when the instance doesn't answer any more.
    std::string WaitForEnd(std::string_view endEvent, const Text& invokeId, std::size_t seen);
    bool Begin(Transfer transfer);
    /// Returns whether the transfer has succeeded. Cancels it when the instance doesn't answer any more.
    bool AwaitTransfer(std::string_view endEvent, std::size_t seen);

    const ComPtr<FrameHost> m_frame;
    ComPtr<IDtm> m_dtm;
    const Text m_systemTag;
    bool m_isConnected = false;
    int m_lastInvokeId = 0;
    /// This is the invoke id of the running transfer. It is empty when there is none.
    Text m_transfer;
};
