#include "framework/BusInformation.h"

#include "interfaces/FdtProtocols.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"
#include "runtime/XmlBuilder.h"

#include <algorithm>

namespace {

constexpr std::u16string_view parameterSchema = u"x-schema:DTMParameterSchema.xml";

constexpr CBusInformation::Form forms[] = {
    {Fdt::HartProtocol, u"SlaveAddress", u"slaveAddress", u""},
    {Fdt::ProfibusProtocol, u"MasterSlaveBus", u"busAddress", u"busMasterConfigurationPart", true},
};

/// "7" and "007" are the same address.
bool IsSameAddress(std::u16string_view left, std::u16string_view right)
{
    return left == right ||
           (!left.empty() && !right.empty() && CConversions::to_ulong(left) == CConversions::to_ulong(right));
}

} // namespace

const CBusInformation::Form& GetHartBusForm()
{
    return forms[0];
}

std::unique_ptr<CBusInformation> CreateBusInformation(std::u16string_view protocolId)
{
    for (const CBusInformation::Form& form : forms) {
        if (CStringUtilities::AreEqual(form.protocolId, protocolId, true))
            return std::make_unique<CBusInformation>(form);
    }
    const CBusInformation* const prototype = GetUserDefinedBusInfos().Find(protocolId);
    return prototype ? prototype->Clone() : nullptr;
}

void CUserDefinedBusInfos::Register(std::u16string_view protocolId, std::unique_ptr<CBusInformation> prototype)
{
    m_prototypes.insert_or_assign(std::u16string(protocolId), std::move(prototype));
}

const CBusInformation* CUserDefinedBusInfos::Find(std::u16string_view protocolId) const
{
    const auto found = m_prototypes.find(protocolId);
    return found == m_prototypes.end() ? nullptr : found->second.get();
}

CUserDefinedBusInfos& GetUserDefinedBusInfos()
{
    static CUserDefinedBusInfos& infos = *new CUserDefinedBusInfos;
    return infos;
}

CBusInformation::Values CBusInformation::GetValues() const
{
    const std::lock_guard lock(m_lock);
    return m_values;
}

std::uint8_t CBusInformation::GetBusAddress() const
try {
    return CConversions::to_byte(GetValues().address);
} catch (...) {
    throw CaptureCurrentException();
}

void CBusInformation::SetAddress(std::u16string_view address)
{
    const std::lock_guard lock(m_lock);
    if (m_values.address == address)
        return;
    m_values.address = address;
    m_isDirty = true;
}

void CBusInformation::Parse(std::u16string_view xml)
try {
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"dtmPara", parameterSchema);
    namespaces.AddNamespace(u"fdt", DataTypesNamespace);
    const Xml::Document document = GetXMLLoader().LoadFromString(xml, Validation::Off, namespaces);

    Values values;
    const auto query = u"//dtmPara:BusInformation/dtmPara:" + std::u16string(m_form.element);
    if (const Xml::Node node = document.SelectSingleNode(query)) {
        const auto read = [&](std::u16string_view attribute, Presence presence) {
            return CXMLUtilities::GetNodeValue(node, u"@" + std::u16string(attribute), presence);
        };
        values.address = read(m_form.address, Presence::Mandatory);
        if (!m_form.masterConfiguration.empty())
            values.masterConfiguration = read(m_form.masterConfiguration, Presence::Mandatory);
        values.readAccess = read(u"fdt:readAccess", Presence::Optional);
        values.writeAccess = read(u"fdt:writeAccess", Presence::Optional);
        // This throws when the address is no number.
        const std::uint32_t address = CConversions::to_ulong(values.address);
        if (m_form.isAddressPlain)
            values.address = CConversions::ulong_to_string(address);
    }

    const std::lock_guard lock(m_lock);
    m_values = std::move(values);
    m_isDirty = true;
} catch (...) {
    throw CaptureCurrentException();
}

void CBusInformation::ReadFromXML(std::u16string_view xml)
{
    Parse(xml);
    ClearDirty();
}

std::u16string CBusInformation::WriteToXML() const
{
    const Values values = GetValues();
    CXmlBuilder builder;
    builder.AddElementNS(u"BusInformation", parameterSchema);
    if (!values.readAccess.empty() || !values.writeAccess.empty())
        builder.SetAttribute(u"xmlns:fdt", DataTypesNamespace);
    builder.AddElementNS(m_form.element, parameterSchema);
    builder.SetAttribute(m_form.address, values.address);
    if (!m_form.masterConfiguration.empty())
        builder.SetAttribute(m_form.masterConfiguration, values.masterConfiguration);
    if (!values.readAccess.empty())
        builder.SetAttribute(u"fdt:readAccess", values.readAccess);
    if (!values.writeAccess.empty())
        builder.SetAttribute(u"fdt:writeAccess", values.writeAccess);
    return builder.GetXml();
}

Xml::Node CBusInformation::GetClonedNode() const
{
    return GetXMLLoader().LoadFromString(WriteToXML()).DocumentElement().Clone(true);
}

std::unique_ptr<CBusInformation> CBusInformation::Clone() const
{
    auto copy = std::make_unique<CBusInformation>(m_form);
    copy->m_values = GetValues();
    return copy;
}

bool CBusInformation::IsEqual(const CBusInformation& other) const
{
    const Values values = GetValues();
    const Values otherValues = other.GetValues();
    return &m_form == &other.m_form && IsSameAddress(values.address, otherValues.address) &&
           values.masterConfiguration == otherValues.masterConfiguration;
}
