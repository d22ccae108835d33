#pragma once

#include "interfaces/fdt/FdtChannelCollection.h"

/// The channels that the device offers to others.
class IDtmChannel : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1489-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChannels(ComPtr<IFdtChannelCollection>* channels) = 0;
};
