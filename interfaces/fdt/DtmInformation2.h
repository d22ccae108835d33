#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Tells how a device of a type is recognised on the bus.
class IDtmInformation2 : public IUnknown
{
public:
    static constexpr Guid Iid = u"C2934CC6-B72D-4611-890F-1C6531D1F8EB"_guid;

    virtual HRESULT GetDeviceIdentificationInformation(const Text& deviceType, const Text& protocolId,
                                                       Text* information) = 0;
};
