#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives the answer to a connect request from a channel that also tells its version of FDT. Such a channel calls
/// this instead of `IFdtCommunicationEvents::OnConnectResponse`.
class IFdtCommunicationEvents2 : public IUnknown
{
public:
    static constexpr Guid Iid = u"0491ED49-EC4D-43C0-94DF-6CD3C57E3585"_guid;

    virtual HRESULT OnConnectResponse2(const Text& invokeId, const Text& parentInformation, const Text& response) = 0;
};
