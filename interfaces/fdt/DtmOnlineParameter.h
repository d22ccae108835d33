#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Transfers all parameters between the instance and the device. An event with the invoke id reports the end.
class IDtmOnlineParameter : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1483-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT CancelAction(const Text& invokeId, VariantBool* result) = 0;
    virtual HRESULT DownloadRequest(const Text& invokeId, const Text& parameterPath, VariantBool* result) = 0;
    virtual HRESULT UploadRequest(const Text& invokeId, const Text& parameterPath, VariantBool* result) = 0;
};
