#include "framework/DeviceType.h"

#include "interfaces/DTMStatus.h"
#include "platform/com/Variant.h"
#include "platform/files/NativePath.h"
#include "platform/text/Format.h"
#include "platform/text/UserDate.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLComparer.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <utility>

namespace {

/// Lists the children of the element in the order that its schema demands.
constexpr std::u16string_view childOrder[] = {
    u"VersionInformation", u"SupportedLanguages", u"BusCategories",     u"DeviceIcon",
    u"DtmDocuments",       u"DeviceBitmap",       u"ClassificationIds", u"DataSetFormats",
};

std::u16string BuildProtocolsDocument(const std::vector<Xml::Node>& busCategories)
{
    std::u16string document = u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' "
                              u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories>";
    for (const Xml::Node& busCategory : busCategories)
        document += busCategory.ToXml();
    return document + u"</fdt:BusCategories></FDT>";
}

/// Returns the path of the first picture for a state.
std::u16string FindPicture(const std::vector<Xml::Node>& pictures, std::u16string_view state)
{
    const auto picture = std::ranges::find(
        pictures, state, [](const Xml::Node& candidate) { return candidate.GetAttribute(u"deviceGraphicState"); });
    return std::u16string(picture == pictures.end() ? std::u16string_view() : picture->GetAttribute(u"path"));
}

std::u16string ReadTextFile(std::u16string_view path, const SourceLocation& location = SourceLocation())
{
    std::ifstream file(NativePath(path), std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(file), {});
    if (!file)
        throw CBaseException(location, ErrorCode::MissingFile, path);
    return FromUtf8(bytes);
}

} // namespace

CDeviceType::CDeviceType(std::u16string_view xml, const IDTMStatus* status) : m_status(status)
{
    ReadFromXML(xml);
    m_isDirty = true;
}

void CDeviceType::Attach(Xml::Node node, const IDTMStatus* status)
{
    m_node = std::move(node);
    m_status = status;
    m_isDirty = false;
}

const Xml::Node& CDeviceType::Element(const SourceLocation& location) const
{
    if (!m_node)
        throw CBaseException(location, ErrorCode::NotInitialized);
    return m_node;
}

const Xml::Node& CDeviceType::GetElement() const
{
    return Element();
}

Xml::Node CDeviceType::GetNode() const
{
    return Element().Clone(true);
}

bool CDeviceType::IsEqual(const CDeviceType& other) const
{
    return CXMLComparer::Compare(m_node, other.m_node);
}

void CDeviceType::ReadFromXML(std::u16string_view xml)
try {
    const Xml::Document document = GetXMLLoader().LoadFromString(xml, Validation::Off, GetFdtCommonNamespaceManager());
    Xml::Node node = document.SelectSingleNode(u"//fdt:DtmDeviceType");
    if (!node)
        throw CBaseException(ErrorCode::InvalidXml, xml);
    m_node = std::move(node);
    m_isDirty = false;
} catch (...) {
    throw CaptureCurrentException();
}

std::u16string CDeviceType::WriteToXML() const
{
    return Element().ToXml();
}

std::u16string CDeviceType::GetValue(std::u16string_view query, const SourceLocation& location) const
{
    return CXMLUtilities::GetNodeValue(Element(location), query);
}

std::u16string CDeviceType::GetVerInfo_Name() const
{
    return CXMLUtilities::GetNodeValue(Element(), u"fdt:VersionInformation/@name", Presence::Mandatory);
}

std::u16string CDeviceType::GetVerInfo_Vendor() const
{
    return GetValue(u"fdt:VersionInformation/@vendor");
}

std::u16string CDeviceType::GetVerInfo_Version() const
{
    return GetValue(u"fdt:VersionInformation/@version");
}

std::u16string CDeviceType::GetVerInfo_Date() const
{
    return GetValue(u"fdt:VersionInformation/@date");
}

std::u16string CDeviceType::GetVerInfo_LocalDate() const
{
    const std::u16string date = GetVerInfo_Date();
    return date.empty() ? date : FormatUserDate(ToDate(Text(date)));
}

std::u16string CDeviceType::GetDeviceTypeInformation() const
{
    return GetValue(u"@deviceTypeInformation");
}

std::u16string CDeviceType::GetDeviceTypeInformationPath() const
{
    return GetValue(u"@deviceTypeInformationPath");
}

std::u16string CDeviceType::GetSubDeviceType() const
{
    return GetValue(u"@subDeviceType");
}

std::u16string CDeviceType::GetDtmDevTypeID() const
{
    return GetValue(u"@dtmDevTypeID");
}

std::uint32_t CDeviceType::GetDtmDevTypeIDVersion() const
{
    const SourceLocation location(u"CDeviceType::GetDtmDevTypeIDVersion");
    return CConversions::to_ulong(GetValue(u"@dtmDevTypeIDVersion", location));
}

std::uint32_t CDeviceType::GetManufacturerId() const
{
    return CConversions::to_ulong(GetValue(u"@manufacturerId"));
}

std::uint32_t CDeviceType::GetDeviceTypeId() const
{
    return CConversions::to_ulong(GetValue(u"@deviceTypeId"));
}

std::u16string CDeviceType::GetDeviceIcon(Fdt::DeviceGraphicState state) const
{
    const auto icons = Element().SelectNodes(u".//fdt:DeviceIcon");
    // A single icon that names no state serves for all states.
    const bool servesForAll = icons.size() == 1 && icons.front().GetAttribute(u"deviceGraphicState").empty();
    return FindPicture(icons, servesForAll ? u"" : DeviceGraphicStateToString(state));
}

std::u16string CDeviceType::GetDeviceBitmap(Fdt::DeviceGraphicState state) const
{
    const Xml::Node& node = Element();
    return FindPicture(node.SelectNodes(u".//fdt:DeviceBitmap"), DeviceGraphicStateToString(state));
}

std::optional<DtmDocument> CDeviceType::GetDtmDocument(Fdt::DocumentClassification classification,
                                                       std::uint32_t language) const
{
    const Xml::Node& node = Element();
    const bool knowsLanguages = !!node.SelectSingleNode(u".//fdt:DtmDocument[@documentLanguageId]");
    const auto languageCondition =
        language != 0 && knowsLanguages ? Format(u" and @documentLanguageId='%u'", language) : std::u16string();
    const Xml::Node element =
        node.SelectSingleNode(Format(u".//fdt:DtmDocument[@documentClassification='%s'%s]",
                                     DocumentClassificationToString(classification), languageCondition));
    if (!element)
        return std::nullopt;

    DtmDocument document{.label = std::u16string(element.GetAttribute(u"label"))};
    if (const Xml::Node file = element.SelectSingleNode(u"fdt:DocumentFile")) {
        document.kind = DtmDocument::Kind::File;
        document.path = file.GetAttribute(u"file");
    } else if (const Xml::Node url = element.SelectSingleNode(u"fdt:DocumentUrl")) {
        document.kind = DtmDocument::Kind::Url;
        document.path = url.GetAttribute(u"url");
    } else if (const Xml::Node executable = element.SelectSingleNode(u"fdt:DocumentExe")) {
        document.kind = DtmDocument::Kind::Executable;
        document.path = executable.GetAttribute(u"file");
        document.parameters = executable.GetAttribute(u"parameters");
    } else {
        return std::nullopt;
    }
    return document;
}

std::u16string CDeviceType::GetCurrentDataSetFormat() const
{
    return GetValue(u".//fdt:DataSetFormats/fdt:Current/@dataSetID");
}

bool CDeviceType::HasProtocol(std::u16string_view protocolId) const
{
    const auto ids = Element().SelectNodes(u".//fdt:BusCategory/@busCategory");
    return std::ranges::any_of(
        ids, [&](const Xml::Node& id) { return CStringUtilities::AreEqual(id.Value(), protocolId, true); });
}

std::u16string CDeviceType::ExtractSupportedProtocols() const
{
    const SourceLocation location(u"CDeviceType::ExtractSupportedProtocols");
    const auto supported =
        Element(location).SelectNodes(u".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='supported']");
    if (supported.empty())
        throw CBaseException(location, ErrorCode::NoProtocols);
    return BuildProtocolsDocument(supported);
}

std::u16string CDeviceType::ExtractRequiredProtocols()
{
    const SourceLocation location(u"CDeviceType::ExtractRequiredProtocols");
    auto required =
        Element(location).SelectNodes(u".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='required']");
    // A protocol without a communication type counts as required, and is marked as such from now on.
    for (const Xml::Node& silent : m_node.SelectNodes(u".//fdt:BusCategory[not(fdt:CommunicationTypeEntry)]")) {
        Xml::Node entry = Create(u"fdt:CommunicationTypeEntry");
        entry.SetAttribute(u"communicationType", CommunicationTypeToString(Fdt::CommunicationType::Required));
        CXMLUtilities::InsertChildInOrder(silent, entry, {});
        required.push_back(silent);
    }
    if (required.empty())
        throw CBaseException(location, ErrorCode::NoProtocols);

    auto document = BuildProtocolsDocument(required);
    GetXMLLoader().Validate(location.ToString(), document, Validation::On);
    return document;
}

void CDeviceType::SetAttribute(std::u16string_view name, std::u16string_view value, const SourceLocation& location)
{
    CXMLUtilities::SetAttributeValue(Element(location), {}, name, value);
    m_isDirty = true;
}

void CDeviceType::SetSubDeviceType(std::u16string_view subDeviceType)
{
    SetAttribute(u"subDeviceType", subDeviceType);
}

void CDeviceType::SetDeviceTypeId(std::uint32_t id)
{
    SetAttribute(u"deviceTypeId", Format(u"%u", id));
}

void CDeviceType::SetDeviceTypeInformationFromString(std::u16string_view information)
{
    SetAttribute(u"deviceTypeInformation", information);
}

void CDeviceType::SetDtmDevTypeID(std::u16string_view id)
{
    SetAttribute(u"dtmDevTypeID", id);
}

void CDeviceType::SetDtmDevTypeIDVersion(std::int32_t version)
{
    SetAttribute(u"dtmDevTypeIDVersion", Format(u"%d", version));
}

void CDeviceType::SetDeviceTypeInformationFromFile(std::u16string_view path)
{
    const SourceLocation location(u"CDeviceType::SetDeviceTypeInformationFromFile");
    Element(location);
    try {
        const std::u16string information = ReadTextFile(path, location);
        if (!information.empty())
            SetAttribute(u"deviceTypeInformation", information, location);
        if (m_status && m_status->GetFdtVersion() != Fdt::Version::V1_2)
            SetAttribute(u"deviceTypeInformationPath", path, location);
    } catch (...) {
        LogCurrentException({}, location);
    }
}

Xml::Node CDeviceType::Create(std::u16string_view name) const
{
    return m_node.OwnerDocument().CreateElement(name, DataTypesNamespace);
}

/// Inserts the child at its place in that order, before others of its kind.
void CDeviceType::Insert(const Xml::Node& child)
{
    const auto* const place = std::ranges::find(childOrder, child.BaseName());
    CXMLUtilities::InsertChildInOrder(m_node, child, std::span(std::begin(childOrder), place));
    m_isDirty = true;
}

Xml::Node CDeviceType::FindOrInsert(std::u16string_view name)
{
    if (Xml::Node child = m_node.SelectSingleNode(name))
        return child;
    const Xml::Node child = Create(name);
    Insert(child);
    return child;
}

void CDeviceType::SetVersionInfo(const VersionInformation& information)
{
    Element();
    information.WriteTo(FindOrInsert(u"fdt:VersionInformation"));
    m_isDirty = true;
}

void CDeviceType::AddDeviceIcon(std::optional<Fdt::DeviceGraphicState> state, std::u16string_view path)
{
    const Xml::Node& node = Element();
    Xml::Node icon = state ? Xml::Node() : node.SelectSingleNode(u".//fdt:DeviceIcon[not(@deviceGraphicState)]");
    if (!icon) {
        icon = Create(u"fdt:DeviceIcon");
        if (state)
            icon.SetAttribute(u"deviceGraphicState", DeviceGraphicStateToString(*state));
        Insert(icon);
    }
    icon.SetAttribute(u"path", path);
    m_isDirty = true;
}

void CDeviceType::AddDeviceBitmap(std::optional<Fdt::DeviceGraphicState> state, std::u16string_view path)
{
    Element();
    Xml::Node bitmap = Create(u"fdt:DeviceBitmap");
    bitmap.SetAttribute(u"deviceGraphicState", state ? DeviceGraphicStateToString(*state) : std::u16string_view());
    bitmap.SetAttribute(u"path", path);
    Insert(bitmap);
}

void CDeviceType::AddDtmDocument(Fdt::DocumentClassification classification, std::uint32_t language,
                                 const DtmDocument& document)
{
    Element();
    Xml::Node element = Create(u"fdt:DtmDocument");
    element.SetAttribute(u"label", document.label);
    element.SetAttribute(u"documentClassification", DocumentClassificationToString(classification));
    if (language != 0)
        element.SetAttribute(u"documentLanguageId", language);

    constexpr std::pair<std::u16string_view, std::u16string_view> places[] = {
        {u"fdt:DocumentFile", u"file"},
        {u"fdt:DocumentUrl", u"url"},
        {u"fdt:DocumentExe", u"file"},
    };
    const auto& [name, pathAttribute] = places[static_cast<std::size_t>(document.kind)];
    Xml::Node place = Create(name);
    place.SetAttribute(pathAttribute, document.path);
    if (document.kind == DtmDocument::Kind::Executable)
        place.SetAttribute(u"parameters", document.parameters);
    element.AppendChild(place);

    CXMLUtilities::InsertChild(FindOrInsert(u"fdt:DtmDocuments"), element, ChildPlace::First);
    m_isDirty = true;
}

void CDeviceType::AddBusCategory(std::u16string_view protocolId, std::u16string_view name, Communication communication)
{
    Element();
    Xml::Node busCategory = Create(u"fdt:BusCategory");
    busCategory.SetAttribute(u"busCategory", protocolId);
    if (!name.empty())
        busCategory.SetAttribute(u"busCategoryName", name);

    const auto addEntry = [&](Fdt::CommunicationType type) {
        Xml::Node entry = Create(u"fdt:CommunicationTypeEntry");
        entry.SetAttribute(u"communicationType", CommunicationTypeToString(type));
        busCategory.AppendChild(entry);
    };
    if (communication != Communication::Required)
        addEntry(Fdt::CommunicationType::Supported);
    if (communication != Communication::Supported)
        addEntry(Fdt::CommunicationType::Required);

    CXMLUtilities::InsertChild(FindOrInsert(u"fdt:BusCategories"), busCategory, ChildPlace::First);
    m_isDirty = true;
}

void CDeviceType::AddCurrentDataSetFormat(std::u16string_view dataSetId, std::u16string_view description)
{
    Element();
    const Xml::Node formats = FindOrInsert(u"fdt:DataSetFormats");
    Xml::Node current = formats.SelectSingleNode(u"fdt:Current");
    if (!current) {
        current = Create(u"fdt:Current");
        CXMLUtilities::InsertChild(formats, current, ChildPlace::First);
    }
    current.SetAttribute(u"dataSetID", dataSetId);
    if (!description.empty())
        current.SetAttribute(u"description", description);
    m_isDirty = true;
}

void CDeviceType::AddSupportedDataSetFormat(std::u16string_view dataSetId, Fdt::LevelOfSupport level,
                                            std::u16string_view description)
{
    const SourceLocation location(u"CDeviceType::AddSupportedDataSetFormat");
    Xml::Node formats = Element(location).SelectSingleNode(u"fdt:DataSetFormats");
    if (!formats) {
        GetLogger().Log(LogLevel::Error, {}, location, u"You should call CDeviceType::AddCurrentDataSetFormat first.");
        return;
    }

    Xml::Node supported = Create(u"fdt:Supported");
    supported.SetAttribute(u"dataSetID", dataSetId);
    supported.SetAttribute(u"levelOfSupport", LevelOfSupportToString(level));
    supported.SetAttribute(u"description", description);
    formats.AppendChild(supported);
    m_isDirty = true;
}
