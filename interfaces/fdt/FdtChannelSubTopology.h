#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Decides which instances may be put below a channel, and is told when they are added or removed.
class IFdtChannelSubTopology : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1484-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT ScanRequest(const Text& invokeId, VariantBool* accepted) = 0;
    virtual HRESULT ValidateAddChild(const Text& systemTag, VariantBool* allowed) = 0;
    virtual HRESULT ValidateRemoveChild(const Text& systemTag, VariantBool* allowed) = 0;
    virtual HRESULT OnAddChild(const Text& systemTag) = 0;
    virtual HRESULT OnRemoveChild(const Text& systemTag) = 0;
};
