#pragma once

#include "device_model/services/IHARTCommunication.h"

/// Response codes are the method's business to the end of the scope; the user hears of them from its pages.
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
