#include "framework/SlaveAddressInfo.h"

#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"
#include "runtime/XmlBuilder.h"

namespace {

constexpr std::u16string_view ParameterSchema = u"x-schema:DTMParameterSchema.xml";
constexpr std::u16string_view DataTypesSchema = u"x-schema:FDTDataTypesSchema.xml";

} // namespace

CSlaveAddressInfo::Values CSlaveAddressInfo::GetValues() const
{
    const std::lock_guard lock(m_lock);
    return m_values;
}

std::uint8_t CSlaveAddressInfo::GetSlaveAddress() const
try {
    return CConversions::to_byte(GetValues().address);
} catch (...) {
    throw CaptureCurrentException(SourceLocation(u"CSlaveAddressInfo::GetSlaveAddress"));
}

void CSlaveAddressInfo::SetSlaveAddress(std::uint8_t address)
{
    const auto text = CConversions::ulong_to_string(address);
    const std::lock_guard lock(m_lock);
    if (m_values.address == text)
        return;
    m_values.address = text;
    SetDirty();
}

void CSlaveAddressInfo::Parse(std::u16string_view xml)
try {
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"dtmPara", ParameterSchema);
    namespaces.AddNamespace(u"fdt", DataTypesSchema);
    const Xml::Document document = GetXMLLoader().LoadFromString(xml, Validation::Off, namespaces);

    Values values;
    if (const Xml::Node node = document.SelectSingleNode(u"//dtmPara:BusInformation/dtmPara:SlaveAddress")) {
        values.address = CXMLUtilities::GetNodeValue(node, u"@slaveAddress", Presence::Mandatory);
        values.readAccess = CXMLUtilities::GetNodeValue(node, u"@fdt:readAccess");
        values.writeAccess = CXMLUtilities::GetNodeValue(node, u"@fdt:writeAccess");
        CConversions::to_ulong(values.address); // Refuses what is no number; the text itself stays as it was written.
    }

    const std::lock_guard lock(m_lock);
    m_values = std::move(values);
    SetDirty();
} catch (...) {
    throw CaptureCurrentException(SourceLocation(u"CSlaveAddressInfo::Parse"));
}

std::u16string CSlaveAddressInfo::WriteToXML() const
{
    const Values values = GetValues();
    CXmlBuilder builder;
    builder.AddElementNS(u"BusInformation", ParameterSchema);
    if (!values.readAccess.empty() || !values.writeAccess.empty())
        builder.SetAttribute(u"xmlns:fdt", DataTypesSchema);
    builder.AddElementNS(u"SlaveAddress", ParameterSchema);
    builder.SetAttribute(u"slaveAddress", values.address);
    if (!values.readAccess.empty())
        builder.SetAttribute(u"fdt:readAccess", values.readAccess);
    if (!values.writeAccess.empty())
        builder.SetAttribute(u"fdt:writeAccess", values.writeAccess);
    return builder.GetXml();
}
