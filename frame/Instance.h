#pragma once

#include "frame/FrameHost.h"
#include "interfaces/fdt/Dtm.h"
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "platform/com/Stream.h"

#include <filesystem>

/// Stores an instance as the frame keeps it. The former file stays as it is unless all was written.
bool SaveToFile(const ComPtr<IUnknown>& instance, const std::filesystem::path& file);

/// What an instance offers to users.
struct DeviceFunction
{
    std::int32_t id = 0;
    Text name;
    /// False while the function makes no sense, or is open already.
    bool isEnabled = false;
    /// Without one, the instance does it alone.
    bool hasUserInterface = false;
};

/// How a frame names a function to the instance that offers it.
Text MakeFunctionCall(std::int32_t functionId);

/// An instance of a device's driver, led through its life as an engineering tool does it.
///
/// Each step answers whether the instance has agreed and, where the end comes as an event, succeeded. What it has asked
/// and said meanwhile stands in the calls of the frame.
class Instance
{
public:
    Instance(ComPtr<FrameHost> frame, ComPtr<IDtm> dtm, std::u16string_view systemTag);
    /// Releases it if nobody has.
    ~Instance();
    Instance(const Instance&) = delete;
    Instance& operator=(const Instance&) = delete;

    /// Throws a `ComError` when it lacks the interface.
    template <typename Interface>
    ComPtr<Interface> Get() const
    {
        const auto found = m_dtm.Query<Interface>();
        return found ? found : throw ComError(E_NOINTERFACE);
    }

    // A new one takes a device type next, a stored one has it.
    bool StartNew();
    bool Load(IStream& stream);

    std::vector<Text> GetDeviceTypes() const;
    bool SetDeviceType(const Text& deviceType);
    bool Configure(Fdt::UserLevel userLevel = Fdt::UserLevel::PlanningEngineer);

    bool Connect(IFdtCommunication* channel);
    bool Upload();
    bool Download();
    bool Disconnect();

    std::vector<DeviceFunction> GetFunctions() const;
    /// One without a user interface. Returns when it has ended.
    bool CallFunction(std::int32_t functionId);

    Text GetParameters() const;
    bool Save(IStream& stream) const;
    /// Disconnects first. Once it is released, nothing can be done with it any more.
    bool Release();

private:
    using Transfer = HRESULT (IDtmOnlineParameter::*)(const Text& invokeId, const Text& path, VariantBool* accepted);

    bool SetEnvironment();
    Text NextInvokeId();
    bool HasSucceeded(std::string_view endEvent, const Text& invokeId, std::size_t seen);
    bool Run(Transfer transfer, std::string_view endOfTransfer);

    const ComPtr<FrameHost> m_frame;
    ComPtr<IDtm> m_dtm;
    const Text m_systemTag;
    bool m_isConnected = false;
    int m_lastInvokeId = 0;
};
