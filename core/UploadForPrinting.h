#pragma once

#include "device_model/services/CommunicationOptimizer.h"

#include <cstdint>

class IDTMNotification;
class IDeviceModel;
class IVirtualMemory;

/// Reads the values of one document from the device. It stops at the first failure, and the frame is told that older
/// values are printed.
class CUploadForPrinting
{
public:
    CUploadForPrinting(IDeviceModel& model, IDTMNotification& notification);

    /// Nothing when a command of this document has brought the value already.
    void ReadParameter(std::int32_t parameterId);
    /// Histograms are calculated of what the device has counted. Nothing for pages without one.
    void ReadHistogram(std::int32_t viewId);

private:
    template <typename Work>
    void Read(const Work& work);

    IDeviceModel& m_model;
    const IVirtualMemory& m_online;
    IDTMNotification& m_notification;
    /// Its own: what user interfaces have asked for may still wait in the queue behind the printing.
    CCommunicationOptimizer m_readCommands;
    bool m_hasFailed = false;
};
