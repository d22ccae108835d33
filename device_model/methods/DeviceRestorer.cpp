#include "device_model/methods/DeviceRestorer.h"

#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/LockCommands.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/IHARTCommunication.h"
#include "interfaces/DTMNotification.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace {

/// Returns the record for this device, or the end of the list.
auto Find(auto& list, const DeviceId& device)
{
    return std::ranges::find_if(list, [&](const DeviceStates& states) { return IsSameDevice(states.device, device); });
}

} // namespace

bool CDeviceRestorer::Restore(DeviceStates states, TextKey warning) noexcept
try {
    const DeviceId device = states.device;
    Add(std::move(states));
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

void CDeviceRestorer::Add(DeviceStates states)
{
    // The device may still be in a state of an earlier method. Then the lock of that method must outlast both.
    if (const auto former = Find(m_left, states.device); former != m_left.end()) {
        if (former->restartCount == states.restartCount) {
            states.wayBack.insert(states.wayBack.end(), former->wayBack.begin(), former->wayBack.end());
            if (!states.unlock)
                states.unlock = former->unlock;
        }
        m_left.erase(former);
    }
    m_left.push_back(std::move(states));
}

bool CDeviceRestorer::IsAnythingLeftFor(const DeviceId& device) const
{
    return Find(m_left, device) != m_left.end();
}

void CDeviceRestorer::Continue() noexcept
try {
    if (m_left.empty())
        return;
    // Another device may have been connected without a sign of it, so ask which one is there.
    const std::optional<DeviceId> device = m_identification.FindExpectedDevice();
    if (!device)
        return;
    const auto states = Find(m_left, *device);
    if (states == m_left.end())
        return;
    End(*states);
    if (states->HaveEnded())
        m_left.erase(states);
} catch (...) {
    LogCurrentException(u"");
}

void CDeviceRestorer::LeaveLockToUser()
{
    if (const auto states = Find(m_left, m_identification.GetDeviceId()); states != m_left.end()) {
        states->unlock.reset();
        states->isLocked = false;
    }
}

void CDeviceRestorer::End(DeviceStates& states)
{
    if (HasRestarted(states)) {
        states.wayBack.clear();
        states.unlock.reset();
        return;
    }
    // If the device refuses one command, try the others all the same.
    for (auto command = states.wayBack.begin(); command != states.wayBack.end();)
        command = IsCarriedOut(*command, Send(*command)) ? states.wayBack.erase(command) : command + 1;
    if (states.unlock && (states.wayBack.empty() || MustUnlockEarly(states)))
        EndLock(states);
}

bool CDeviceRestorer::MustUnlockEarly(DeviceStates& states)
{
    const bool isLockOfUser = states.unlock->value.value != Unlock; // It would keep us out.
    const bool hasRefusedBefore = std::exchange(states.hasRefused, true);
    return hasRefusedBefore && !isLockOfUser;
}

void CDeviceRestorer::EndLock(DeviceStates& states)
{
    // The answer may get lost. From now on, a missing lock says nothing about the other states.
    const bool wasLocked = std::exchange(states.isLocked, states.wayBack.empty());
    const CDataExchangeStatus status = Send(*states.unlock);
    // Only the tool that has locked a device can unlock it. So this is somebody else's lock. Ours has ended before, and
    // the other states with it.
    constexpr std::uint8_t cannotUnlock = 11;
    const bool isLockOfOther =
        status.kind == CDataExchangeStatus::Kind::CommandResponse && status.value == cannotUnlock;
    if (isLockOfOther && wasLocked)
        states.wayBack.clear();
    if (isLockOfOther || IsCarriedOut(*states.unlock, status))
        states.unlock.reset();
}

bool CDeviceRestorer::HasRestarted(const DeviceStates& states)
{
    if (states.restartCount != m_identification.GetRestartCount(states.device))
        return true;
    if (!states.isLocked || states.interruptionCount == m_identification.GetInterruptionCount())
        return false;
    // Maybe only the channel has heard of a restart.
    const HartResponse lock = Exchange(ReadLock);
    if (lock.status.IsBusy())
        throw CBaseException(ErrorCode::NoResponse); // It will tell later.
    return lock.status.IsSuccess() && !lock.data.empty() && (lock.data[0] & Locked) == 0;
}

CDataExchangeStatus CDeviceRestorer::Send(const RestoringCommand& command)
{
    if (const auto [parameterId, number] = command.value; parameterId != 0)
        m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId).GetValueWrapper().StoreNumber(number);
    return Exchange({command.number, 0}).status;
}

bool CDeviceRestorer::IsCarriedOut(const RestoringCommand& command, CDataExchangeStatus status) const
{
    return m_communication.IsCarriedOut({command.number, 0}, status);
}

HartResponse CDeviceRestorer::Exchange(const CCommandIdentifier& command)
{
    const HartResponse response = m_communication.ExecuteCommandWithResponse(command);
    if (response.status.IsAnswerLost())
        throw CBaseException(ErrorCode::NoResponse);
    return response;
}
