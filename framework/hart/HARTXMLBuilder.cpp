/*
 * Writes connect, disconnect, data exchange and abort requests as XML texts. Each request starts
 * in Begin, which opens the FDT root and the request element inside it. The public methods then
 * set attributes and add child elements on the element that was opened last, and Finish puts the
 * XML declaration in front. The order of calls on the builder therefore decides where an attribute
 * lands.
 */
#include "framework/hart/HARTXMLBuilder.h"

#include "runtime/Conversions.h"
#include "runtime/NamespaceManager.h"
#include "runtime/XmlBuilder.h"

namespace {

constexpr std::u16string_view declaration = u"<?xml version=\"1.0\"?>";
constexpr std::u16string_view communicationSchema = u"x-schema:FDTHARTCommunicationSchema.xml";

/// Begins a document and leaves its request element open.
CXmlBuilder Begin(std::u16string_view request)
{
    CXmlBuilder builder;
    builder.AddElementNS(u"FDT", communicationSchema);
    // Declares the prefix on the root, because the requests below use it for fdt:tag,
    // fdt:systemTag and fdt:CommunicationData.
    builder.SetAttribute(u"xmlns:fdt", DataTypesNamespace);
    builder.AddElementNS(request, communicationSchema);
    return builder;
}

std::u16string Finish(const CXmlBuilder& builder)
{
    return std::u16string(declaration) + builder.GetXml();
}

std::u16string BuildForConnection(std::u16string_view request, std::u16string_view communicationReference)
{
    CXmlBuilder builder = Begin(request);
    builder.SetAttribute(u"communicationReference", communicationReference);
    return Finish(builder);
}

} // namespace

std::u16string CHartXMLBuilder::BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                                    std::u16string_view systemTag)
{
    CXmlBuilder builder = Begin(u"ConnectRequest");
    builder.SetAttribute(u"fdt:tag", tag);
    if (!systemTag.empty())
        builder.SetAttribute(u"fdt:systemTag", systemTag);
    // Opens a child of ConnectRequest. Attributes of the request itself must be set before this
    // line, since later ones go to ShortAddress.
    builder.AddElementNS(u"ShortAddress", communicationSchema);
    builder.SetAttribute(u"shortAddress", shortAddress);
    return Finish(builder);
}

std::u16string CHartXMLBuilder::BuildDisconnectRequest(std::u16string_view communicationReference)
{
    return BuildForConnection(u"DisconnectRequest", communicationReference);
}

std::u16string CHartXMLBuilder::BuildDataExchangeRequest(std::uint8_t command,
                                                         std::u16string_view communicationReference,
                                                         std::span<const std::uint8_t> data)
{
    CXmlBuilder builder = Begin(u"DataExchangeRequest");
    builder.SetAttribute(u"commandNumber", command);
    builder.SetAttribute(u"communicationReference", communicationReference);
    // A command without data gets no CommunicationData element at all, rather than one with an
    // empty byteArray.
    if (!data.empty()) {
        builder.AddElementNS(u"fdt:CommunicationData", DataTypesNamespace);
        builder.SetAttribute(u"byteArray", CConversions::bytes_to_hex_string(data));
    }
    return Finish(builder);
}

std::u16string CHartXMLBuilder::BuildAbort(std::u16string_view communicationReference)
{
    return BuildForConnection(u"Abort", communicationReference);
}
