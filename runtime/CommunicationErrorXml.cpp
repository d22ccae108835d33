/*
 * Writes and recognizes the XML document that stands for failed communication. Both directions
 * rely on the same element name and on DataTypesNamespace, so they have to change together.
 */
#include "runtime/CommunicationErrorXml.h"

#include "runtime/FdtEnumerationTexts.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XmlBuilder.h"

std::u16string CreateCommunicationErrorXml(Fdt::CommunicationError error, std::u16string_view tag,
                                           std::u16string_view errorCode, std::u16string_view descriptor,
                                           std::u16string_view rootNamespace)
{
    CXmlBuilder builder;
    builder.AddElementNS(u"FDT", rootNamespace);
    // The root belongs to the caller's namespace; the prefix declared on it is for the error
    // element inside.
    builder.SetAttribute(u"xmlns:fdt", DataTypesNamespace);

    builder.AddElementNS(u"fdt:CommunicationError", DataTypesNamespace);
    builder.SetAttribute(u"communicationError", CommunicationErrorToString(error));
    builder.SetAttribute(u"tag", tag);
    if (!errorCode.empty())
        builder.SetAttribute(u"errorCode", errorCode);
    if (!descriptor.empty())
        builder.SetAttribute(u"descriptor", descriptor);
    return builder.GetXml();
}

bool IsCommunicationErrorXml(std::u16string_view xml)
{
    CNamespaceManager namespaces;
    // Binds the prefix used in the query below. The match depends on the namespace, so the
    // document itself may use another prefix.
    namespaces.AddNamespace(u"fdt", DataTypesNamespace);
    const Xml::Document document = GetXMLLoader().LoadFromString(xml, Validation::Off, namespaces);
    return static_cast<bool>(document.SelectSingleNode(u"//fdt:CommunicationError"));
}
