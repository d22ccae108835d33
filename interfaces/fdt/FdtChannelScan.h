/*
 * Starts and cancels scans, with the invoke id tying a cancellation to its request.
 */
#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Searches for the devices below a channel.
class IFdtChannelScan : public IUnknown
{
public:
    static constexpr Guid Iid = u"64A4310D-F9EE-411D-B4F9-51D3360DF359"_guid;

    // `accepted` isn't the result; `OnScanResponse` brings that under the same invoke id.
    virtual HRESULT ScanRequest(const Text& invokeId, const Text& request, VariantBool* accepted) = 0;
    virtual HRESULT CancelAction(const Text& invokeId, VariantBool* cancelled) = 0;
};
