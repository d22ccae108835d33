#include "device_model/methods/DeviceRestorer.h"

#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/IHARTCommunication.h"
#include "interfaces/DTMNotification.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

bool CDeviceRestorer::Restore(DeviceStates states, TextKey warning) noexcept
try {
    const DeviceId device = states.device;
    m_left.push_back(std::move(states));
    constexpr int mostTries = 5;
    for (int tries = 1;; ++tries) {
        Continue();
        if (!IsAnythingLeftFor(device))
            return true;
        if (tries == mostTries || WaitForHandlePumping(m_closing, 1s))
            break;
    }
    m_notification.SignalError(GetLanguageText(warning));
    return false;
} catch (...) {
    LogCurrentException(u"");
    return false;
}

bool CDeviceRestorer::IsAnythingLeftFor(const DeviceId& device) const
{
    return std::ranges::any_of(m_left, [&](const auto& states) { return IsSameDevice(states.device, device); });
}

void CDeviceRestorer::Continue() noexcept
try {
    if (m_left.empty())
        return;
    // Another device may have been connected without a sign of it, so ask which one is there.
    const std::optional<DeviceId> device = m_identification.FindExpectedDevice();
    for (DeviceStates& states : m_left) {
        if (device && IsSameDevice(states.device, *device))
            End(states);
    }
    std::erase_if(m_left, [](const DeviceStates& states) { return states.wayBack.empty(); });
} catch (...) {
    LogCurrentException(u"");
}

void CDeviceRestorer::End(DeviceStates& states)
{
    if (HasRestartEnded(states))
        return states.wayBack.clear();
    // If the device refuses one command, try the others all the same. It shouldn't stay locked because it can't leave
    // its test mode.
    for (auto command = states.wayBack.begin(); command != states.wayBack.end();) {
        constexpr std::int32_t writeLock = 71;
        const bool endsLockEarly = command->number == writeLock && states.wayBack.size() > 1;
        if (endsLockEarly && command->value.value != 0)
            return; // This brings back a lock of the user, which would keep us out.
        // Once we may have ended the lock ourselves, its end no longer tells of a restart.
        const bool wasLocked = std::exchange(states.isLocked, states.isLocked && !endsLockEarly);
        const CDataExchangeStatus status = Send(*command);
        const bool isDone = m_communication.IsCarriedOut({command->number, 0}, status);
        if (!isDone && !status.IsBusy())
            states.isLocked = wasLocked;
        command = isDone ? states.wayBack.erase(command) : command + 1;
    }
}

bool CDeviceRestorer::HasRestartEnded(const DeviceStates& states)
{
    if (states.restartCount != m_identification.GetRestartCount(states.device))
        return true;
    if (!states.isLocked || states.interruptionCount == m_identification.GetInterruptionCount())
        return false;
    // Maybe only the channel has heard of a restart.
    constexpr std::uint8_t locked = 0x01;
    constexpr std::int32_t readLock = 76;
    const HartResponse response = m_communication.ExecuteCommandWithResponse({readLock, 0});
    return response.status.IsSuccess() && !response.data.empty() && (response.data[0] & locked) == 0;
}

CDataExchangeStatus CDeviceRestorer::Send(const RestoringCommand& command)
{
    if (const auto [parameterId, number] = command.value; parameterId != 0)
        m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId).GetValueWrapper().StoreNumber(number);
    const CDataExchangeStatus status = m_communication.ExecuteCommandWithResponse({command.number, 0}).status;
    if (status.kind == CDataExchangeStatus::Kind::CommunicationStatus && status.value != 0)
        throw CBaseException(ErrorCode::NoResponse);
    return status;
}
