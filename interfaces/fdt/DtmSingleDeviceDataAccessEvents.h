#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives the answers to requests for single values of the device.
class IDtmSingleDeviceDataAccessEvents : public IUnknown
{
public:
    static constexpr Guid Iid = u"2357691C-E69A-4E0A-A8AA-EB7F1D080CEF"_guid;

    virtual HRESULT OnItemListResponse(const Text& invokeId, const Text& response) = 0;
    virtual HRESULT OnReadResponse(const Text& invokeId, const Text& response) = 0;
    virtual HRESULT OnWriteResponse(const Text& invokeId, const Text& response) = 0;
};
