#pragma once

#include "core/DocumentationService.h"
#include "device_model/services/CommunicationOptimizer.h"
#include "device_model/services/FailureScopes.h"

#include <atomic>
#include <cstdint>

class IDTMNotification;
class IDeviceModel;
class IVirtualMemory;

/// Reads the values of one document from the device. It stops at the first failure. Then it throws if the upload is
/// demanded, or else tells the frame that older values are printed.
class CUploadForPrinting
{
public:
    CUploadForPrinting(IDeviceModel& model, IDTMNotification& notification, UploadBeforePrint upload,
                       const std::atomic<bool>& isAllowed);

    /// Does nothing when a command has already read the value for this document.
    void ReadParameter(std::int32_t parameterId);
    /// Has the page's histogram calculated from the device's counters. Does nothing for pages without one.
    void ReadHistogram(std::int32_t viewId);

private:
    template <typename Work>
    void Read(const Work& work);

    IDeviceModel& m_model;
    const IVirtualMemory& m_online;
    IDTMNotification& m_notification;
    const UploadBeforePrint m_upload;
    const std::atomic<bool>& m_isAllowed;
    /// The optimizer of the user interfaces is no use here: it also marks what is still queued behind the printing.
    CCommunicationOptimizer m_readCommands;
    /// One message at the end says all.
    const CQuietLostAnswers m_quiet;
    bool m_hasFailed = false;
};
