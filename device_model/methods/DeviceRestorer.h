#pragma once

#include "device_model/CommandIdentifier.h"
#include "device_model/services/IIdentificationService.h"
#include "runtime/LanguageSupport.h"

#include <cstdint>
#include <span>
#include <vector>

class IDTMNotification;
class IHARTCommunication;
class IParameters;

namespace Threading {
class Waitable;
}

/// Names a bit that is set as long as the device is in the state into which a method has put it.
struct StateSign
{
    std::int32_t readCommand;
    std::int32_t parameterId;
    std::uint8_t bit;
};

/// Describes a command that ends a state of the device.
struct RestoringCommand
{
    std::int32_t number;
    /// Some commands send a parameter, which must have this value.
    ParameterPreset value{0, 0};
    /// The device had reported so many restarts when it reached the state. The next restart ends the state, and then
    /// the command could only end the work of somebody else. So take the count after the answer to the command that has
    /// set the state: the device may have restarted just before it obeyed.
    int restartCount = 0;
    /// After a lost connection, a restart can stay unnoticed: the device reports it only once, maybe to the channel. So
    /// the device is asked first whether this bit is still set. Null means that there is no such bit.
    const StateSign* sign = nullptr;
};

/// Takes devices out of the states into which methods have put them: a test mode, a lock, or a fixed current.
///
/// The line can be gone for longer than any method runs. So this keeps the commands that a device hasn't accepted yet.
/// Each has the id of its device, as the user may connect another one meanwhile. Only the worker thread may use it.
class CDeviceRestorer
{
public:
    /// `closing` is signalled when the instance closes and nobody waits for the method any more.
    CDeviceRestorer(IIdentificationService& identification, IHARTCommunication& communication, IParameters& parameters,
                    IDTMNotification& notification, Threading::Waitable& closing)
        : m_identification(identification)
        , m_communication(communication)
        , m_parameters(parameters)
        , m_notification(notification)
        , m_closing(closing)
    {
    }

    /// Sends the commands to the device that was identified last, and tries for a few seconds. If the device still
    /// hasn't accepted all of them, shows the warning and returns false. `Continue` sends the rest later.
    bool Restore(std::span<const RestoringCommand> commands, TextKey warning) noexcept;

    bool IsAnythingLeft() const { return !m_steps.empty(); }
    bool IsAnythingLeftFor(const DeviceId& device) const;
    /// Sends the commands that are left for the connected device. Those for other devices stay.
    void Continue() noexcept { SendSteps(Signs::Check); }

private:
    struct Step
    {
        DeviceId device;
        RestoringCommand command;
    };

    void Add(const DeviceId& device, const RestoringCommand& command);
    /// Says whether to ask the device first if a restart has ended its states.
    enum class Signs
    {
        Ignore,
        Check,
    };
    void SendSteps(Signs signs) noexcept;
    bool HasRestartEnded(const Step& step) const;
    /// Drops the commands for this device when their sign is gone.
    void DropEndedSteps(const DeviceId& device);
    /// Makes the commands for this device independent of their sign.
    void ForgetSigns(const DeviceId& device, const Step* except = nullptr);
    /// Returns whether the command brings back a lock of the user, which would keep out the commands that are left.
    bool MustWait(const Step& step) const;
    /// Returns whether the device has accepted the command. Throws when there is no answer.
    bool Send(const Step& step);

    IIdentificationService& m_identification;
    IHARTCommunication& m_communication;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    Threading::Waitable& m_closing;
    /// The commands are sent in this order.
    std::vector<Step> m_steps;
};
