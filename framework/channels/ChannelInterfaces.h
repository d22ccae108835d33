#pragma once

#include "platform/text/Text.h"

class CDTMProxy;
class CDtmDeviceList;
class IFdtCommunicationEvents;

/// Carries out what the children of a channel request. The frame gets the results.
class IChannelCommunicationHandler
{
public:
    virtual ~IChannelCommunicationHandler() = default;

    virtual bool ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                                const Text& request) = 0;
    virtual bool DisconnectRequest(const Text& invokeId, const Text& request) = 0;
    virtual bool TransactionRequest(const Text& invokeId, const Text& request) = 0;
    virtual void Abort(const Text& abort) = 0;
    virtual bool SequenceBegin(const Text& sequence) = 0;
    virtual bool SequenceStart(const Text& sequence) = 0;
    virtual bool SequenceEnd(const Text& sequence) = 0;

    virtual bool ScanRequest(const Text& invokeId) = 0;
    virtual bool ChannelScanRequest(const Text& invokeId, const Text& request) = 0;
    virtual bool CancelAction(const Text& invokeId) = 0;
};

enum class ChildChange
{
    Added,
    Removed,
};

/// Decides about the parameters and the children of its channels.
class IChannelOwner
{
public:
    virtual ~IChannelOwner() = default;

    /// Return an empty text to let the channel answer, or "UNSUPPORTED" when there are no parameters for the protocol.
    virtual Text GetChannelParameters(const Text& channelId, const Text& protocolId) = 0;
    virtual bool AcceptChannelParameters(const Text& channelId, const Text& protocolId, const Text& parameters) = 0;
    virtual bool ValidateChild(const Text& channelId, CDTMProxy& child, ChildChange change) = 0;
    virtual void OnChildChanged(const Text& channelId, CDTMProxy& child, ChildChange change) = 0;
    /// Gives the listed devices their addresses.
    virtual void SetChildrenAddresses(const Text& channelId, CDtmDeviceList& devices) = 0;
};
