#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Fills the collection of channels that the frame sees.
class IChannelDictionary : public IUnknown
{
public:
    static constexpr Guid Iid = u"230EF792-64B5-4769-8777-704D4C9E8265"_guid;

    /// Takes the place of the channel that has the same id.
    virtual HRESULT Add(const Text& channelId, IUnknown* channel) = 0;
    virtual HRESULT RemoveAll() = 0;
};
