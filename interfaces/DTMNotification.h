#pragma once

#include "platform/text/Text.h"

#include <cstdint>

/// Tells the frame what happened to an instance. Any thread may call it; no operation throws.
///
/// A frame that lacks the interface for an event isn't told of it.
class IDTMNotification
{
public:
    virtual ~IDTMNotification() = default;

    virtual void SignalParameterChanged() = 0;
    /// Returns whether the frame will save.
    virtual bool SignalSaveRequest() = 0;
    virtual void SignalFunctionChanged() = 0;
    virtual void SignalFunctionFinished(const Text& invokeId, bool success) = 0;
    virtual void SignalApplicationClosed(const Text& invokeId) = 0;
    virtual void SignalPreparedToRelease() = 0;
    virtual void SignalScanResponse(const Text& scanId, const Text& response) = 0;
    virtual void SignalError(const Text& message) = 0;
    virtual void SignalOnlineStateChanged(bool online) = 0;
    virtual void SignalPreparedToReleaseCommunication() = 0;
    virtual void SignalProgress(const Text& title, std::int32_t percent, bool show) = 0;

    /// On success, the data set is first published as loaded from the device.
    virtual void SignalUploadFinished(const Text& invokeId, bool success) = 0;
    virtual void SignalDownloadFinished(const Text& invokeId, bool success) = 0;

    /// Asks the frame to print a function. With the check, nothing is sent for a function that can't be printed.
    virtual void SignalPrint(std::int32_t functionId, bool checkPrintable) = 0;

    /// Returns whether the frame has opened (or closed) the transaction.
    virtual bool SignalAuditTrailTransaction(bool start) = 0;
    virtual void SignalAuditTrailEvent(const Text& event) = 0;

    virtual void SignalItemListResponse(const Text& invokeId, const Text& response) = 0;
    virtual void SignalWriteResponse(const Text& invokeId, const Text& response) = 0;
    virtual void SignalReadResponse(const Text& invokeId, const Text& response) = 0;
};
