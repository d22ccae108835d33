#pragma once

#include "device_model/CommandIdentifier.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/HartAccess.h"
#include "runtime/LanguageSupport.h"

#include <cstdint>
#include <optional>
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

/// Holds the states into which a method has put a device, and the commands that end them.
struct DeviceStates
{
    DeviceId device;
    /// These end the test mode, the fixed current and the like, in this order.
    std::vector<RestoringCommand> wayBack{};
    /// This ends the lock that keeps others away meanwhile, or brings back the lock that the user had before. It is
    /// empty when the user's own lock has served as well.
    std::optional<RestoringCommand> unlock{};
    /// As long as this is true, only a restart can end the lock. So when it is gone, all the other states are, too.
    bool isLocked = false;
    /// The device has refused a part of the way back.
    bool hasRefused = false;
    /// These are the numbers of restarts and interruptions up to which the states are known to last.
    int restartCount = 0;
    int interruptionCount = 0;

    bool HaveEnded() const { return wayBack.empty() && !unlock; }
};

/// Takes devices out of the states into which methods have put them.
///
/// The line can be gone for longer than any method runs. So this keeps the states that haven't ended yet, in one record
/// for each device, as the user may connect another one meanwhile.
///
/// When a device restarts, these states end by themselves. Nothing more may be sent then, as somebody else may already
/// work with the device. It reports a restart only once, and that answer can be lost. But a restart also ends the lock
/// that methods set first. So after a lost answer or connection, this asks whether the device is still locked.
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
    /// Call it when the user has locked or unlocked the current device himself. From then on, the lock is his.
    void LeaveLockToUser();

private:
    void Add(DeviceStates states);
    void End(DeviceStates& states);
    /// A device that can't leave its test mode shouldn't stay locked as well, or nobody else could help. But it gets a
    /// second chance first, as it may only be busy.
    static bool MustUnlockEarly(DeviceStates& states);
    void EndLock(DeviceStates& states);
    /// Returns whether the device has restarted since it has reached the states.
    bool HasRestarted(const DeviceStates& states);
    /// These throw when there is no answer.
    CDataExchangeStatus Send(const RestoringCommand& command);
    HartResponse Exchange(const CCommandIdentifier& command);
    bool IsCarriedOut(const RestoringCommand& command, CDataExchangeStatus status) const;

    IIdentificationService& m_identification;
    IHARTCommunication& m_communication;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    Threading::Waitable& m_closing;
    std::vector<DeviceStates> m_left;
};
