/*
 * Parses a channel's response once, in the constructor, and answers each getter with a query on
 * the kept document. Mandatory values go through GetNode, which throws when nothing matches.
 * Optional ones ask the document directly, so a missing node is no error there.
 */
#include "framework/hart/HARTXMLExtractor.h"

#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

CHartXMLExtractor::CHartXMLExtractor(std::u16string_view response)
    : m_document(GetXMLLoader().LoadFromString(response, Validation::Off, GetFdtCommonNamespaceManager()))
{
}

bool CHartXMLExtractor::IsCommunicationError() const
{
    return static_cast<bool>(m_document.SelectSingleNode(u"//fdt:CommunicationError"));
}

Xml::Node CHartXMLExtractor::GetNode(std::u16string_view query) const
{
    const Xml::Node node = m_document.SelectSingleNode(query);
    if (!node)
        throw CBaseException(ErrorCode::MissingXmlAttribute, query);
    return node;
}

std::uint8_t CHartXMLExtractor::GetCommandNumber() const
{
    return CConversions::to_byte(GetNode(u"//@commandNumber").Value());
}

std::vector<std::uint8_t> CHartXMLExtractor::GetResponseData() const
{
    const Xml::Node data = m_document.SelectSingleNode(u"//@byteArray");
    return data ? CConversions::to_byte_array(data.Value()) : std::vector<std::uint8_t>();
}

CDataExchangeStatus CHartXMLExtractor::GetStatus() const
{
    CDataExchangeStatus status;
    status.deviceStatus = CConversions::to_byte(GetNode(u"//Status/@deviceStatus").Value());
    // A status needs one of two child elements. The GetNode call in the else branch serves only as
    // a check, and throws when CommandResponse is missing too.
    if (m_document.SelectSingleNode(u"//Status/CommunicationStatus"))
        status.kind = CDataExchangeStatus::Kind::CommunicationStatus;
    else
        GetNode(u"//Status/CommandResponse");
    // The wildcard reads the value from whichever of the two elements is present.
    status.value = CConversions::to_byte(GetNode(u"//Status/*/@value").Value());
    return status;
}
