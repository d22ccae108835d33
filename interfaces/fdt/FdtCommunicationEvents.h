#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives the answers to communication requests. They may arrive on any thread, even before the request has returned.
class IFdtCommunicationEvents : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1485-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT OnAbort(const Text& communicationReference) = 0;
    virtual HRESULT OnConnectResponse(const Text& invokeId, const Text& response) = 0;
    virtual HRESULT OnDisconnectResponse(const Text& invokeId, const Text& response) = 0;
    virtual HRESULT OnTransactionResponse(const Text& invokeId, const Text& response) = 0;
};
