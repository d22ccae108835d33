#pragma once

#include "device_model/services/CommunicationOptimizer.h"

#include <cstdint>

class ICommunication;
class IDTMNotification;
class IDeviceModel;
class IVirtualMemory;

/// Reads from the device what one document shows. The first failure ends it, and the frame hears that the values which
/// were known before are printed.
class CUploadForPrinting
{
public:
    CUploadForPrinting(IDeviceModel& model, IDTMNotification& notification);

    /// Nothing when a command of this document has brought the value already.
    void ReadParameter(std::int32_t parameterId);

private:
    const IVirtualMemory& m_online;
    ICommunication& m_communication;
    IDTMNotification& m_notification;
    /// Its own: what user interfaces have asked for may still wait in the queue behind the printing.
    CCommunicationOptimizer m_readCommands;
    bool m_hasFailed = false;
};
