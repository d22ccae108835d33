#pragma once

#include "frame/Instance.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "platform/files/ScratchFolder.h"

#include <filesystem>
#include <iosfwd>
#include <optional>
#include <span>

class FastClock;
class MethodPage;
class UserInterface;

/// An engineer's work with one device, from the installation of its driver to a stored instance that is loaded again.
///
/// It says what it does in words for users of engineering tools, and leaves nothing behind on the machine.
class Session
{
public:
    /// The driver is the library that holds it. The channel leads to the device, whose time the clock tells.
    Session(std::filesystem::path driver, ComPtr<IFdtCommunication> channel, FastClock& clock, std::ostream& output);

    static void PrintSteps(std::ostream& output);

    /// Takes all steps. The first that fails ends the work; the output says why, and the answer is false.
    bool Run();
    /// Takes only those up to a connected instance that knows the device's values; null when one has failed.
    const Instance* ReadDevice();
    /// Has the driver print the device's parameters into a file of the folder. Throws unless there is one.
    std::filesystem::path PrintParameters(const std::filesystem::path& folder);

private:
    struct Step;
    static const Step Steps[];
    bool Take(std::span<const Step> steps);

    void RegisterDriver();
    void CreateInstance();
    void ChooseDeviceType();
    void Configure();
    void Connect();
    void CheckDevice();
    void Upload();
    void ShowProcessValues();
    void ChangeMessage();
    void Download();
    void ChangeLimit();
    void Calibrate();
    void TestPartialStroke();
    void Disconnect();
    void Save();
    void LoadAgain();
    void Compare();

    ComPtr<IDtm> CreateDtm() const;
    void StoreOnRequest();
    /// Throws, and leaves the former file as it is, unless the instance has written all that it holds.
    void Store(const Text& systemTag) const;
    std::filesystem::path GetFile(const Text& systemTag) const;
    void ShowMessages();
    void Change(UserInterface& userInterface, std::u16string_view pageName, std::u16string_view label,
                const Text& value);

    const std::filesystem::path m_driver;
    const ComPtr<IFdtCommunication> m_channel;
    FastClock& m_clock;
    std::ostream& m_output;
    const ScratchFolder m_folder;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    /// What the user has read last.
    Text m_progress;
    Guid m_classId;
    std::optional<Instance> m_device;
    std::optional<Instance> m_loadedDevice;
};
