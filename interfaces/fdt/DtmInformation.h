#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Describes the DTM and the device types that it knows.
class IDtmInformation : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D147F-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetInformation(Text* information) = 0;
};
