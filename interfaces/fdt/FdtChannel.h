#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Represents a connector of a device. Other devices can be connected to it.
class IFdtChannel : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1488-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChannelPath(Text* path) = 0;
    virtual HRESULT GetChannelParameters(const Text& parameterPath, const Text& protocolId, Text* parameters) = 0;
    virtual HRESULT SetChannelParameters(const Text& parameterPath, const Text& protocolId, const Text& parameters,
                                         VariantBool* accepted) = 0;
};
