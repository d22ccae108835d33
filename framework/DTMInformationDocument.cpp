/*
 * Fills and reads the XML document in which a DTM describes itself. A template is loaded first,
 * with its attribute values translated, and the other methods then edit or query that tree in
 * place by XPath until GetXML turns it into text. The FDT version held by the status decides how
 * much of a version number is written or read.
 */
#include "framework/DTMInformationDocument.h"

#include "framework/DeviceType.h"
#include "interfaces/DTMStatus.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/StaticData.h"
#include "runtime/Translator.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

// The status is kept by reference and handed on to device types, so it must outlive this object.
CDTMInformationDocument::CDTMInformationDocument(const IDTMStatus& status) : m_status(status) {}

void CDTMInformationDocument::LoadTemplate(std::u16string_view xml)
{
    m_document = GetXMLLoader().LoadFromString(xml, Validation::Off, GetFdtCommonNamespaceManager());
    CTranslator::TranslateAttributeValues(m_document);
}

void CDTMInformationDocument::LoadTemplateFromFile(std::u16string_view path)
{
    m_document = GetXMLLoader().LoadFromFile(path, Validation::Off, GetFdtCommonNamespaceManager());
    CTranslator::TranslateAttributeValues(m_document);
}

std::u16string CDTMInformationDocument::GetXML() const
{
    if (!m_document)
        throw CBaseException(ErrorCode::NotInitialized);
    return m_document.ToXml();
}

// The path takes only a direct child of DtmInfo, so version information nested deeper, as in a
// device type, is left alone.
void CDTMInformationDocument::SetVersionInformation(const VersionInformation& information)
{
    information.WriteTo(m_document.SelectSingleNode(u"//DtmInfo/fdt:VersionInformation"));
}

void CDTMInformationDocument::SetFdtVersion(const FdtVersionNumber& version)
{
    const auto write = [&](std::u16string_view name, std::uint32_t number) {
        CXMLUtilities::SetAttributeValue(m_document, u"//FDTVersion", name, CConversions::ulong_to_string(number));
    };
    write(u"major", version.major);
    write(u"minor", version.minor);
    if (m_status.GetFdtVersion() == Fdt::Version::V1_2)
        return;
    write(u"release", version.release);
    write(u"build", version.build);
}

FdtVersionNumber CDTMInformationDocument::GetFdtVersion() const
{
    const auto read = [&](std::u16string_view query) {
        return CConversions::to_ulong(CXMLUtilities::GetNodeValue(m_document, query, Presence::Mandatory));
    };
    FdtVersionNumber version{.major = read(u"//FDTVersion/@major"), .minor = read(u"//FDTVersion/@minor")};
    // Mirrors SetFdtVersion: under 1.2 the release and build attributes are not looked up, so the
    // document may lack them.
    if (m_status.GetFdtVersion() == Fdt::Version::V1_2)
        return version;
    version.release = read(u"//FDTVersion/@release");
    version.build = read(u"//FDTVersion/@build");
    return version;
}

void CDTMInformationDocument::AddSchemaPath(std::u16string_view busCategory, std::u16string_view path)
{
    const auto create = [&](std::u16string_view name) {
        return m_document.CreateElement(name, m_document.DocumentElement().NamespaceUri());
    };
    Xml::Node paths = m_document.SelectSingleNode(u"//DtmSchemaPaths");
    // The container is created on the first call and reused afterwards. A document without DtmInfo
    // is refused before anything is changed.
    if (!paths) {
        const Xml::Node information = m_document.SelectSingleNode(u"//DtmInfo");
        if (!information)
            throw CBaseException(ErrorCode::InvalidXml);
        paths = create(u"DtmSchemaPaths");
        CXMLUtilities::InsertChildInOrder(information, paths, {u"FDTVersion", u"VersionInformation"});
    }

    Xml::Node entry = create(u"DtmSchemaPath");
    // New entries go to the front: adding A and then B yields B, A.
    CXMLUtilities::InsertChild(paths, entry, ChildPlace::First);
    entry.SetAttribute(u"fdt:busCategory", busCategory);
    entry.SetAttribute(u"fdt:path", path);
}

// Does not look for duplicates; HasDeviceType can tell beforehand whether an equal one is listed.
void CDTMInformationDocument::AddDeviceType(CDeviceType& deviceType)
{
    m_document.SelectSingleNode(u"//DtmDeviceTypes").AppendChild(deviceType.GetElement());
}

std::size_t CDTMInformationDocument::GetDeviceTypeCount() const
{
    return m_document.SelectNodes(u"//DtmDeviceTypes/fdt:DtmDeviceType").size();
}

// An index past the end is no error but yields a device type attached to no element. With two
// entries, 0 and 1 are attached and 2 is not.
CDeviceType CDTMInformationDocument::GetDeviceType(std::size_t index) const
{
    CDeviceType deviceType;
    const auto elements = m_document.SelectNodes(u"//DtmDeviceTypes/fdt:DtmDeviceType");
    if (index < elements.size())
        deviceType.Attach(elements[index], &m_status);
    return deviceType;
}

bool CDTMInformationDocument::HasDeviceType(const CDeviceType& deviceType) const
{
    for (std::size_t i = 0; i < GetDeviceTypeCount(); ++i) {
        const CDeviceType known = GetDeviceType(i);
        // Both the ID and the name must match, so the same ID under another name counts as a
        // different device type.
        if (known.GetDtmDevTypeID() == deviceType.GetDtmDevTypeID() &&
            known.GetVerInfo_Name() == deviceType.GetVerInfo_Name())
            return true;
    }
    return false;
}
