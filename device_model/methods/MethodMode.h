#pragma once

#include "device_model/services/IHARTCommunication.h"

/// Until the end of the scope, the method handles response codes, and its pages tell the user about them.
class CMethodMode
{
public:
    explicit CMethodMode(IHARTCommunication& communication) : m_communication(communication)
    {
        m_communication.SetMethodMode(true);
    }
    ~CMethodMode() { m_communication.SetMethodMode(false); }
    CMethodMode(const CMethodMode&) = delete;
    CMethodMode& operator=(const CMethodMode&) = delete;

private:
    IHARTCommunication& m_communication;
};
