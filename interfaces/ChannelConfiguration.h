/*
 * Declares a COM interface for reading and setting a channel's parameters, id, tag and protocols.
 * Each operation returns an HRESULT, so values come back through pointer parameters.
 */
#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Lets the DTM configure one of its own channels.
class IChannelConfiguration : public IUnknown
{
public:
    // Callers find the interface by this id and call it by method order, so changing either breaks
    // callers built separately.
    static constexpr Guid Iid = u"1FDCA682-BC31-4637-8A27-A7A143D008E4"_guid;

    virtual HRESULT SetParameterXML(const Text& parameters) = 0;
    virtual HRESULT GetParameterXML(Text* parameters) = 0;
    virtual HRESULT IsChannelProtected(VariantBool* isProtected) = 0;
    virtual HRESULT GetChannelTypeFlags(std::uint32_t* flags) = 0;
    virtual HRESULT GetChannelId(Text* channelId) = 0;
    /// The id can be set only once.
    virtual HRESULT SetChannelId(const Text& channelId) = 0;
    virtual HRESULT GetChannelTag(Text* tag) = 0;
    virtual HRESULT SetChannelTag(const Text& tag) = 0;
    virtual HRESULT GetSupportedProtocolsXML(Text* protocols) = 0;
    virtual HRESULT AddSupportedProtocol(const Text& protocolId, const Text& protocolName) = 0;
};
