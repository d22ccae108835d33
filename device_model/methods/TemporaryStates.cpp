#include "device_model/methods/TemporaryStates.h"

#include "device_model/LockCommands.h"
#include "device_model/methods/WayBack.h"
#include "device_model/services/IHARTCommunication.h"
#include "device_model/services/IIdentificationService.h"

#include <utility>

CTemporaryStates::CTemporaryStates(CHARTBuiltInLibrary& library, TextKey warning)
    : m_library(library), m_warning(warning), m_states{library.GetEnvironment().identification.GetDeviceId()}
{
}

CommandStatus CTemporaryStates::Lock(const RestoringCommand& unlock)
{
    const int interruptionCount = m_library.GetInterruptionCount();
    return Send(WriteLock.commandNumber, WriteLock.transactionNumber, [&] {
        m_states.unlock = unlock;
        m_states.isLocked = true;
        // If the answer was lost, this makes the restorer ask whether there is a lock.
        m_states.interruptionCount = interruptionCount;
    });
}

void CTemporaryStates::RelyOnLockOfUser()
{
    FollowRestarts();
    m_states.isLocked = true;
    m_states.interruptionCount = m_library.GetInterruptionCount();
    m_firstInterruptionCount = m_states.interruptionCount;
}

CommandStatus CTemporaryStates::Begin(std::int32_t command, std::int32_t transaction, const RestoringCommand& end)
{
    return Send(command, transaction, [&] {
        m_states.wayBack.insert(m_states.wayBack.begin(), end);
        // If the device has obeyed after a restart that nobody has noticed, it has no lock. This state must end all the
        // same. So the lock counts only after the next lost answer.
        m_states.interruptionCount = m_library.GetInterruptionCount();
    });
}

CommandStatus CTemporaryStates::Send(std::int32_t command, std::int32_t transaction,
                                     const std::function<void()>& addState)
{
    if (!m_firstInterruptionCount)
        m_firstInterruptionCount = m_library.GetInterruptionCount();
    // The device may restart before it obeys, or after that. So nothing else may be asked until the restarts are
    // counted.
    IHARTCommunication& communication = m_library.GetEnvironment().communication;
    const CWayBack askForStatusAgain(
        [&, wasOn = communication.GetAutoMoreStatus()] { communication.SetAutoMoreStatus(wasOn); });
    communication.SetAutoMoreStatus(false);
    return m_library.Send(command, transaction, [&] {
        FollowRestarts();
        addState();
    });
}

void CTemporaryStates::FollowRestarts()
{
    if (const int restartCount = m_library.GetRestartCount(); restartCount != m_states.restartCount)
        m_states = {.device = m_states.device, .restartCount = restartCount};
}

bool CTemporaryStates::MayHaveEnded() const
{
    return m_firstInterruptionCount && m_firstInterruptionCount != m_library.GetInterruptionCount();
}

bool CTemporaryStates::End() noexcept
{
    if (m_states.HaveEnded())
        return true;
    DeviceStates states = std::exchange(m_states, {.device = m_states.device});
    return m_library.GetEnvironment().restorer.Restore(std::move(states), m_warning);
}
