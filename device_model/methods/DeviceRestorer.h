#pragma once

#include "device_model/CommandIdentifier.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/HartAccess.h"
#include "runtime/LanguageSupport.h"

#include <cstdint>
#include <vector>

class IDTMNotification;
class IHARTCommunication;
class IParameters;

namespace Threading {
class Waitable;
}

/// Describes a command that ends a state of the device.
struct RestoringCommand
{
    std::int32_t number;
    /// Some commands send a parameter, which must have this value.
    ParameterPreset value{0, 0};
};

/// Holds the states into which a method has put a device, such as a lock, a test mode or a fixed current.
struct DeviceStates
{
    DeviceId device;
    /// These end the states, in this order. A lock is the last.
    std::vector<RestoringCommand> wayBack{};
    /// These are the numbers of restarts and interruptions when the device reached the last state.
    int restartCount = 0;
    int interruptionCount = 0;
    /// The device was locked first, and only a restart can have ended the lock.
    bool isLocked = false;
};

/// Takes devices out of the states into which methods have put them.
///
/// The line can be gone for longer than any method runs. So this keeps the states that haven't ended yet, each with its
/// device, as the user may connect another one meanwhile.
///
/// When a device restarts, these states end by themselves. Nothing more may be sent then, as somebody else may already
/// work with the device. It reports a restart only once, and that answer can be lost. But a restart also ends the lock
/// that methods set first. So after a lost answer, this asks whether the device is still locked.
///
/// Only the worker thread may use it.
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

    /// Ends the states, and tries for a few seconds. If some of them still last, shows the warning and returns false.
    /// `Continue` ends them later.
    bool Restore(DeviceStates states, TextKey warning) noexcept;

    bool IsAnythingLeft() const { return !m_left.empty(); }
    bool IsAnythingLeftFor(const DeviceId& device) const;
    /// Ends what is left on the connected device.
    void Continue() noexcept;

private:
    void End(DeviceStates& states);
    /// Returns whether the device has restarted since. Then somebody else may already work with it.
    bool HasRestartEnded(const DeviceStates& states);
    CDataExchangeStatus Send(const RestoringCommand& command);

    IIdentificationService& m_identification;
    IHARTCommunication& m_communication;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    Threading::Waitable& m_closing;
    std::vector<DeviceStates> m_left;
};
