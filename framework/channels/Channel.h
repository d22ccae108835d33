/*
 * Presents one connector of a device to the frame as a single COM object behind seven interfaces.
 * Its type flags are fixed at construction. The requests that children make have counterparts in
 * IChannelCommunicationHandler, whose methods return a plain bool where the COM method fills a
 * VariantBool. Decisions about parameters and children have counterparts in IChannelOwner. The two
 * ScanRequest overloads differ only in the request text, and the handler names them apart as
 * ScanRequest and ChannelScanRequest.
 */
#pragma once

#include "interfaces/ChannelConfiguration.h"
#include "interfaces/FdtCondition.h"
#include "interfaces/fdt/FdtChannel.h"
#include "interfaces/fdt/FdtChannelScan.h"
#include "interfaces/fdt/FdtChannelSubTopology.h"
#include "interfaces/fdt/FdtChannelSubTopology2.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "interfaces/fdt/FdtFunctionBlockData.h"
#include "platform/com/ComObject.h"
#include "platform/xml/Document.h"

#include <memory>
#include <string>
#include <string_view>

class CDTMBaseImpl;
class IChannelCommunicationHandler;
class IChannelOwner;
class SourceLocation;
// A scoped enum declared without its values has int as its underlying type, so it can be passed by
// value here. The full definition must keep that type, or the two declarations conflict.
enum class ChildChange;

/// Represents a connector of a device. The frame can put other devices below it.
///
/// Its tag and protection are stored with the instance, under its id. No call lets an exception out: the exception is
/// logged, and the result is negative.
class CChannel : public ComObject<IChannelConfiguration, IFdtChannel, IFdtChannelSubTopology, IFdtChannelSubTopology2,
                                  IFdtCommunication, IFdtFunctionBlockData, IFdtChannelScan>
{
public:
    /// The sum of these flags tells what a channel offers.
    enum TypeFlag : std::uint32_t
    {
        // Each flag is a separate bit, so sums stay unambiguous: 5 can only mean SubTopology with
        // Assignable. A further flag would have to be 8.
        SubTopology = 1,
        Communication = 2,
        /// The channel stores who has assigned it, and may be protected from changes.
        Assignable = 4,
    };

    /// The handler and the owner may be null, and must outlive the instance.
    CChannel(std::uint32_t typeFlags, std::shared_ptr<CDTMBaseImpl> dtm, IChannelCommunicationHandler* handler,
             IChannelOwner* owner);
    ~CChannel() override;

    HRESULT QueryInterface(const Guid& iid, void** object) override;

    // IChannelConfiguration
    HRESULT SetParameterXML(const Text& parameters) override;
    HRESULT GetParameterXML(Text* parameters) override;
    HRESULT IsChannelProtected(VariantBool* isProtected) override;
    HRESULT GetChannelTypeFlags(std::uint32_t* flags) override;
    HRESULT GetChannelId(Text* channelId) override;
    HRESULT SetChannelId(const Text& channelId) override;
    HRESULT GetChannelTag(Text* tag) override;
    HRESULT SetChannelTag(const Text& tag) override;
    HRESULT GetSupportedProtocolsXML(Text* protocols) override;
    HRESULT AddSupportedProtocol(const Text& protocolId, const Text& protocolName) override;

    // IFdtChannel
    HRESULT GetChannelPath(Text* path) override;
    HRESULT GetChannelParameters(const Text& parameterPath, const Text& protocolId, Text* parameters) override;
    HRESULT SetChannelParameters(const Text& parameterPath, const Text& protocolId, const Text& parameters,
                                 VariantBool* accepted) override;

    // IFdtChannelSubTopology, IFdtChannelSubTopology2
    HRESULT ScanRequest(const Text& invokeId, VariantBool* accepted) override;
    HRESULT ValidateAddChild(const Text& systemTag, VariantBool* allowed) override;
    HRESULT ValidateRemoveChild(const Text& systemTag, VariantBool* allowed) override;
    // Unlike the two Validate calls, this one and OnRemoveChild have no result to fill, so a
    // refusal belongs in the validation before them.
    HRESULT OnAddChild(const Text& systemTag) override;
    HRESULT OnRemoveChild(const Text& systemTag) override;
    // The owner's method of this name returns nothing. It writes the addresses into the elements
    // of the CDtmDeviceList it is given, and GetXML then yields the changed list.
    HRESULT SetChildrenAddresses(const Text& devices, Text* addressedDevices) override;

    // IFdtCommunication
    HRESULT Abort(const Text& abort) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                           const Text& request, VariantBool* accepted) override;
    HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override;
    HRESULT TransactionRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override;
    HRESULT GetSupportedProtocols(Text* protocols) override;
    HRESULT SequenceBegin(const Text& sequence, VariantBool* accepted) override;
    HRESULT SequenceStart(const Text& sequence, VariantBool* accepted) override;
    HRESULT SequenceEnd(const Text& sequence, VariantBool* accepted) override;

    // IFdtFunctionBlockData
    HRESULT SelectFBInstance(const Text& systemTag, VariantBool* selected) override;
    HRESULT GetFailSafeData(const Text& systemTag, Text* failSafeData) override;

    // IFdtChannelScan
    HRESULT ScanRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override;
    HRESULT CancelAction(const Text& invokeId, VariantBool* cancelled) override;

private:
    bool Offers(const Guid& iid) const;

    // Work is a template parameter, so a lambda can be passed without wrapping it. The body isn't
    // in this header, so code that instantiates this or Forward has to see the definition too.
    template <typename Value, typename Work>
    HRESULT Answer(const SourceLocation& location, Value* result, const Work& work) const;
    template <typename Work>
    HRESULT Forward(const SourceLocation& location, FdtCall call, VariantBool* result, const Work& work) const;
    // One method serves both directions, with the ChildChange value telling an added child from a
    // removed one, just as in the owner's interface.
    HRESULT ReportChild(const SourceLocation& location, FdtCall call, const Text& systemTag, ChildChange change);

    // Masks out bit 4: flags of 6 give 4 and so true, flags of 3 give 0 and so false.
    bool IsAssignable() const { return (m_typeFlags & Assignable) != 0; }
    bool HasProtocol(std::u16string_view protocolId) const;

    std::u16string GetProperty(std::u16string_view name) const;
    void SetProperty(std::u16string_view name, std::u16string_view value);
    void FillParameters(const Xml::Document& parameters) const;
    void StoreProperties(const Xml::Document& parameters);

    const std::uint32_t m_typeFlags;
    // Shared ownership keeps this object alive for as long as the frame holds the channel. An
    // owning reference from it back to the channel would form a cycle, and neither would be freed.
    const std::shared_ptr<CDTMBaseImpl> m_dtm;
    // Not owned. The pointer is const and can't be cleared later, so a null check tells only
    // whether a handler was given at construction, not whether it still exists.
    IChannelCommunicationHandler* const m_handler;
    IChannelOwner* const m_owner;
    // The constructor takes no id, so it has to be set afterwards. The tag and the protection are
    // stored under it, so it must be in place before either is read or written.
    Text m_id = u"";
    Xml::Document m_parameters;
    Xml::Document m_protocols;
};
