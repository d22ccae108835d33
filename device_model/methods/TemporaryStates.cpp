#include "device_model/methods/TemporaryStates.h"

#include "device_model/methods/WayBack.h"
#include "device_model/services/IIdentificationService.h"

CTemporaryStates::CTemporaryStates(CHARTBuiltInLibrary& library, TextKey warning)
    : m_library(library)
    , m_warning(warning)
    , m_states{library.GetEnvironment().identification.GetDeviceId(), {}, library.GetRestartCount()}
{
}

CommandStatus CTemporaryStates::Begin(std::int32_t command, std::int32_t transaction, const RestoringCommand& end)
{
    bool mayHaveObeyed = false;
    const CWayBack addState([&] {
        if (!mayHaveObeyed)
            return;
        if (const int restartCount = m_library.GetRestartCount(); restartCount != m_states.restartCount)
            m_states = {m_states.device, {}, restartCount}; // The device has restarted just before it obeyed.
        m_states.interruptionCount = m_library.GetInterruptionCount();
        m_states.wayBack.insert(m_states.wayBack.begin(), end);
    });
    return m_library.Send(command, transaction, mayHaveObeyed);
}

bool CTemporaryStates::End() noexcept
{
    if (m_states.wayBack.empty())
        return true;
    const bool isRestored = m_library.GetEnvironment().restorer.Restore(m_states, m_warning);
    m_states.wayBack.clear();
    return isRestored;
}
