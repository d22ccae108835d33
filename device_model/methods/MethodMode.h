#pragma once

#include "device_model/services/FailureScopes.h"

/// While this exists, the running method handles response codes and failures, and tells the user about them.
class CMethodMode
{
public:
    explicit CMethodMode(IHARTCommunication& communication) : m_communication(communication), m_quiet(communication)
    {
        m_communication.SetMethodMode(true);
    }
    ~CMethodMode() { m_communication.SetMethodMode(false); }
    CMethodMode(const CMethodMode&) = delete;
    CMethodMode& operator=(const CMethodMode&) = delete;

private:
    IHARTCommunication& m_communication;
    const CQuietLostAnswers m_quiet;
};
