#pragma once

#include "platform/com/ComPtr.h"
#include "platform/text/Text.h"

/// Lists the channels of a device in the order in which they were added.
class IFdtChannelCollection : public IUnknown
{
public:
    static constexpr Guid Iid = u"E4F31A10-45BF-11D4-BBB3-0060080993FF"_guid;

    virtual HRESULT GetCount(std::int32_t* count) = 0;
    /// Positions count from 1. Returns E_INVALIDARG when there is no channel at the position.
    virtual HRESULT GetItemAt(std::int32_t position, ComPtr<IUnknown>* channel) = 0;
    /// Returns E_INVALIDARG when no channel has this id.
    virtual HRESULT FindItem(const Text& channelId, ComPtr<IUnknown>* channel) = 0;
};
