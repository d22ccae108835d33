#pragma once

#include "frame/HartChannel.h"
#include "frame/Instance.h"
#include "platform/files/ScratchFolder.h"

#include <filesystem>
#include <iosfwd>
#include <optional>
#include <span>

class FastClock;
class MethodPage;
class UserInterface;

/// Shows an engineer's work with a device, from installing its driver to loading a stored instance again.
///
/// It reports each step in the language of engineering tools, and leaves nothing behind on the machine.
class Session
{
public:
    /// `driver` is the driver's library, `channel` leads to the device, and `clock` sets the device's time. Nobody
    /// waits for the line, because the clock skips the time that answers need.
    Session(std::filesystem::path driver, ComPtr<HartChannel> channel, FastClock& clock, std::ostream& output);

    static void PrintSteps(std::ostream& output);

    /// Takes all steps. If one fails, prints why, stops and returns false.
    bool Run();
    /// Takes the steps up to a connected instance that knows the device's values. Returns null when one fails.
    const Instance* ReadDevice();
    /// Makes the driver print the device's parameters to a file in the folder. Throws when there is no file.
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
    /// Saves the instance. Throws when it can't be saved completely, and then the old file stays as it was.
    void Store(const Text& systemTag) const;
    std::filesystem::path GetFile(const Text& systemTag) const;
    void ShowMessages();
    void Change(UserInterface& userInterface, std::u16string_view pageName, std::u16string_view label,
                const Text& value);

    const std::filesystem::path m_driver;
    const ComPtr<HartChannel> m_channel;
    FastClock& m_clock;
    std::ostream& m_output;
    const ScratchFolder m_folder;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    /// This is the last message to the user.
    Text m_progress;
    Guid m_classId;
    std::optional<Instance> m_device;
    std::optional<Instance> m_loadedDevice;
};
