/*
 * Carries connect, transaction and disconnect requests to devices. The matching callback repeats
 * the invoke id of its request, which is how an answer finds its request.
 */
#pragma once

#include "interfaces/fdt/FdtCommunicationEvents.h"
#include "platform/text/Text.h"

/// Sends requests to devices. These calls only accept a request; the answer arrives through `IFdtCommunicationEvents`.
class IFdtCommunication : public IUnknown
{
public:
    static constexpr Guid Iid = u"039ECFC4-9CA8-44E6-944D-B37F288A34D8"_guid;

    virtual HRESULT Abort(const Text& abort) = 0;
    // The answer may come on another thread before this call returns, so `events` must be ready to
    // receive it beforehand.
    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                                   const Text& request, VariantBool* accepted) = 0;
    virtual HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VariantBool* accepted) = 0;
    virtual HRESULT TransactionRequest(const Text& invokeId, const Text& request, VariantBool* accepted) = 0;
    // Unlike the requests, this hands back its result directly.
    virtual HRESULT GetSupportedProtocols(Text* protocols) = 0;
    virtual HRESULT SequenceBegin(const Text& sequence, VariantBool* accepted) = 0;
    virtual HRESULT SequenceStart(const Text& sequence, VariantBool* accepted) = 0;
    virtual HRESULT SequenceEnd(const Text& sequence, VariantBool* accepted) = 0;
};
