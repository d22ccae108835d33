#pragma once

#include "interfaces/fdt/FdtChannelCollection.h"

/// Returns the channels through which other devices can be connected to this one.
class IDtmChannel : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1489-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChannels(ComPtr<IFdtChannelCollection>* channels) = 0;
};
