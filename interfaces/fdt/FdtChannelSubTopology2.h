#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Lets a channel give addresses to the devices below it.
class IFdtChannelSubTopology2 : public IUnknown
{
public:
    static constexpr Guid Iid = u"6359FBF1-D373-4202-90E8-E696C37739D4"_guid;

    virtual HRESULT SetChildrenAddresses(const Text& devices, Text* addressedDevices) = 0;
};
