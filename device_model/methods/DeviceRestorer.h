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

/// A command that ends a state of the device.
struct RestoringCommand
{
    std::int32_t number;
    /// What the command sends, unless it says everything by itself.
    ParameterPreset value{0, 0};
};

/// Takes devices out of the states in which methods have put them: a test mode, a lock, or a fixed current.
///
/// The line can be gone for longer than any method runs. What a device hasn't accepted yet is therefore kept here under
/// the id of this device, as the user may connect another one meanwhile. Belongs to the worker thread.
class CDeviceRestorer
{
public:
    /// `closing` is signalled when nobody waits for a method any more.
    CDeviceRestorer(IIdentificationService& identification, IHARTCommunication& communication, IParameters& parameters,
                    IDTMNotification& notification, Threading::Waitable& closing)
        : m_identification(identification)
        , m_communication(communication)
        , m_parameters(parameters)
        , m_notification(notification)
        , m_closing(closing)
    {
    }

    /// Sends the commands to the device that was identified last, and tries for a few seconds. If some are still left,
    /// tells the user with this text and returns false. `Continue` sends them later.
    bool Restore(std::span<const RestoringCommand> commands, TextKey warning) noexcept;

    bool IsAnythingLeft() const { return !m_steps.empty(); }
    /// Sends what is left for the device at the other end of the line. Sends nothing to any other device.
    void Continue() noexcept;

private:
    struct Step
    {
        DeviceId device;
        RestoringCommand command;
    };

    void Add(const DeviceId& device, const RestoringCommand& command);
    bool IsAnythingLeftFor(const DeviceId& device) const;
    /// Returns whether the device has accepted the command. Throws when there is no answer.
    bool Send(const RestoringCommand& command);

    IIdentificationService& m_identification;
    IHARTCommunication& m_communication;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    Threading::Waitable& m_closing;
    /// In the order in which they are sent.
    std::vector<Step> m_steps;
};
