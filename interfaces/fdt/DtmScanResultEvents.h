#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives scan results of protocols that have their own kind of document.
class IDtmScanResultEvents : public IUnknown
{
public:
    static constexpr Guid Iid = u"515590B9-5177-474A-9310-708A3E785B2B"_guid;

    virtual HRESULT OnScanResponse(const Text& invokeId, const Text& response) = 0;
};
