/*
 * Builds, loads and edits the XML document that carries an instance's parameters. A document
 * starts empty or from a loaded text, and the template loaders also translate attribute values.
 * FillTemplate then overwrites the parts that come from the running instance and finally lets the
 * callback add its own. The getters and setters address single attributes or elements by XPath, so
 * they depend on the elements that the loaded document contains.
 */
#include "framework/DTMParameterDocument.h"

#include "framework/BusInformation.h"
#include "framework/ChannelDictionary.h"
#include "framework/DTMBaseCallback.h"
#include "framework/DeviceType.h"
#include "framework/PersistenceManager.h"
#include "interfaces/ChannelConfiguration.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/fdt/FdtChannel.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/Translator.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

namespace {

// This holds the elements and attributes that the setters look up: FDT with its data set state and
// DtmDevice with its tag. The attribute modifiedInDevice is absent until SetModifiedInDevice adds
// it.
constexpr std::u16string_view emptyParameterDocument =
    u"<?xml version='1.0' ?>\n<FDT xmlns='x-schema:DTMParameterSchema.xml' "
    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'\n"
    u" fdt:storageState='persistent' fdt:dataSetState='default' >\n<fdt:DtmDeviceType>\n</fdt:DtmDeviceType>\n"
    u"<DtmDevice fdt:tag=''>\n</DtmDevice>\n</FDT>\n";

// The manager is created on the first call and deliberately has no owner that deletes it, so the
// reference stays valid until the process ends, even while other static objects are destroyed.
const INamespaceManager& GetParameterNamespace()
{
    static const CNamespaceManager& namespaces = []() -> const CNamespaceManager& {
        auto& manager = *new CNamespaceManager;
        manager.AddNamespace(u"dtmPara", u"x-schema:DTMParameterSchema.xml");
        return manager;
    }();
    return namespaces;
}

// Removes the first match and does nothing if there is none.
void RemoveSelected(const Xml::Document& document, std::u16string_view query)
{
    if (const Xml::Node node = document.SelectSingleNode(query))
        CXMLUtilities::RemoveXMLElement(node);
}

/// Adds what a channel tells about its abilities. Not every channel tells anything.
void AppendChannelInformation(const Xml::Node& reference, const ComPtr<IChannelConfiguration>& channel)
{
    Text protocols;
    // A missing interface, a failed call and an empty answer are treated alike: the reference
    // stays without ChannelInformation.
    if (!channel || Failed(channel->GetSupportedProtocolsXML(&protocols)) || protocols.IsEmpty())
        return;
    const Xml::Node information = CXMLUtilities::AddElement(reference, u"fdt:ChannelInformation");

    const Xml::Document supported =
        GetXMLLoader().LoadFromString(protocols, Validation::On, GetFdtCommonNamespaceManager());
    const auto busCategories = supported.SelectNodes(u"//fdt:BusCategory");
    // The list is created only when it gets at least one entry, whereas ChannelModes below is
    // added even if no flag matches.
    if (!busCategories.empty()) {
        const Xml::Node list = CXMLUtilities::AddElement(information, u"fdt:BusCategories");
        for (const Xml::Node& busCategory : busCategories)
            CXMLUtilities::AddElement(list, u"fdt:BusCategory",
                                      {{u"busCategory", busCategory.GetAttribute(u"busCategory")}});
    }

    struct ChannelMode
    {
        std::uint32_t flag;
        std::u16string_view name;
    };
    // The flags are single bits that can be combined: 5 is 1 + 4 and yields communication and
    // processValue. Bits outside this table are ignored.
    constexpr ChannelMode modes[] = {{1, u"communication"}, {2, u"moduleSlot"}, {4, u"processValue"}};
    std::uint32_t flags = 0;
    ThrowIfFailed(channel->GetChannelTypeFlags(&flags));
    const Xml::Node list = CXMLUtilities::AddElement(information, u"fdt:ChannelModes");
    for (const auto& mode : modes)
        if (flags & mode.flag)
            CXMLUtilities::AddElement(list, u"fdt:ChannelMode", {{u"channelMode", mode.name}});
}

/// Returns whether the topology of the document already refers to the channel. Such channels are not listed again.
bool IsPlaced(const Xml::Document& document, std::u16string_view channelId)
{
    // References count only if the document has an InternalTopology; without one, each channel is
    // listed.
    return document.SelectSingleNode(u"//InternalTopology") &&
           std::ranges::any_of(document.SelectNodes(u"//fdt:ChannelReference/@idref"),
                               [&](const Xml::Node& id) { return id.Value() == channelId; });
}

// Rebuilds the channel list of DtmDevice from the dictionary, leaving out channels that the
// topology already places.
void FillChannels(const Xml::Document& document, CChannelDictionary& channels)
{
    // The old list has to go first. Its references would otherwise be found by IsPlaced, and
    // channels listed by an earlier fill would be skipped.
    RemoveSelected(document, u"//DtmDevice/fdt:ChannelReferences");
    std::int32_t count = 0;
    ThrowIfFailed(channels.GetCount(&count));

    Xml::Node references;
    // Positions start at 1 and include the count: three channels are read at 1, 2 and 3.
    for (std::int32_t position = 1; position <= count; ++position) {
        ComPtr<IUnknown> channel;
        ThrowIfFailed(channels.GetItemAt(position, &channel));
        Text path;
        ThrowIfFailed(channel.Query<IFdtChannel>()->GetChannelPath(&path));
        // The id is the last part of the path, so a path ending in "/A/B" gives "B".
        const std::u16string_view id = CStringUtilities::GetAfterLast(path, u"/");
        if (IsPlaced(document, id))
            continue;

        // The list is created at the first channel that needs it, so a document without such
        // channels gets no empty element.
        if (!references) {
            references = document.CreateElement(u"fdt:ChannelReferences");
            CXMLUtilities::InsertChildAt(document, u"//DtmDevice", references, ChildPlace::First);
        }
        AppendChannelInformation(CXMLUtilities::AddElement(references, u"fdt:ChannelReference", {{u"idref", id}}),
                                 channel.Query<IChannelConfiguration>());
    }
}

} // namespace

CDTMParameterDocument::CDTMParameterDocument()
    : m_document(GetXMLLoader().LoadFromString(emptyParameterDocument, Validation::Off, GetParameterNamespace()))
{
}

// If loading throws, the assignment does not happen and the former document stays in place.
void CDTMParameterDocument::LoadXML(std::u16string_view xml)
{
    m_document = GetXMLLoader().LoadFromString(xml, Validation::Off, GetParameterNamespace());
}

void CDTMParameterDocument::LoadTemplate(std::u16string_view xml)
{
    LoadXML(xml);
    CTranslator::TranslateAttributeValues(m_document);
}

void CDTMParameterDocument::LoadTemplateFromFile(std::u16string_view path)
{
    m_document = GetXMLLoader().LoadFromFile(path, Validation::Off, GetParameterNamespace());
    CTranslator::TranslateAttributeValues(m_document);
}

// Replaces the values that an earlier fill or the template left, so it can run repeatedly on the
// same document. Exceptions leave in the form that CaptureCurrentException gives them.
void CDTMParameterDocument::FillTemplate(const Source& source)
try {
    GetLogger().Log(LogLevel::LibraryTrace, source.status.GetTag(),
                    SourceLocation(u"CDTMParameterDocumentImpl::FillTemplate"), {});
    SetTag(source.callback.Callback_GetTag());
    CXMLUtilities::SetAttributeValue(m_document, u"//FDT", u"fdt:storageState",
                                     source.persistence.IsDirty() ? u"transient" : u"persistent");
    SetDataSetState(source.status.GetDataSetState());
    // Removing comes before inserting, since the query would otherwise match the new element,
    // which is placed first.
    RemoveSelected(m_document, u"//fdt:DtmDeviceType");
    CXMLUtilities::InsertChildAt(m_document, u"//FDT", source.deviceType.GetNode(), ChildPlace::First);
    FillChannels(m_document, source.channels);
    // For a frame of version 1.2 the attribute is neither written nor removed.
    if (source.status.GetFdtVersion() != Fdt::Version::V1_2)
        SetModifiedInDevice(source.status.IsModifiedInDevice());
    // The callback comes last, so it sees the filled document and can override what was written
    // above.
    source.callback.Callback_FillParameterDocument(*this);
} catch (...) {
    throw CaptureCurrentException();
}

std::u16string CDTMParameterDocument::GetXML() const
{
    return m_document.ToXml();
}

std::u16string CDTMParameterDocument::GetTag() const
{
    return CXMLUtilities::GetAttributeValue(m_document, u"//dtmPara:DtmDevice", u"tag");
}

void CDTMParameterDocument::SetTag(std::u16string_view tag)
{
    CXMLUtilities::SetNodeValue(m_document, u"//FDT/DtmDevice/@fdt:tag", tag);
}

Fdt::DataSetState CDTMParameterDocument::GetDataSetState() const
{
    return StringToDataSetState(
        CXMLUtilities::GetNodeValue(m_document, u"//FDT/@fdt:dataSetState", Presence::Mandatory));
}

void CDTMParameterDocument::SetDataSetState(Fdt::DataSetState state)
{
    CXMLUtilities::SetNodeValue(m_document, u"//FDT/@fdt:dataSetState", DataSetStateToString(state));
}

// The attribute is requested as mandatory, so call this only for documents that carry it.
bool CDTMParameterDocument::IsModifiedInDevice() const
{
    return CConversions::to_bool(
        CXMLUtilities::GetNodeValue(m_document, u"//FDT/@fdt:modifiedInDevice", Presence::Mandatory));
}

void CDTMParameterDocument::SetModifiedInDevice(bool modified)
{
    CXMLUtilities::SetAttributeValue(m_document, u"//FDT", u"fdt:modifiedInDevice",
                                     CConversions::bool_to_string(modified));
}

// Passes the whole document as text, so the result shares no nodes with this document.
void CDTMParameterDocument::GetBusInformation(CBusInformation& busInformation) const
{
    busInformation.Parse(GetXML());
}

void CDTMParameterDocument::SetBusInformation(const CBusInformation& busInformation)
{
    // The clone is taken before the old element is removed, so a failure here leaves the document
    // unchanged. The caller's object keeps its own node.
    const Xml::Node element = busInformation.GetClonedNode();
    RemoveSelected(m_document, u"//BusInformation");
    // The place is chosen relative to ChannelReferences, which FillChannels puts first in
    // DtmDevice.
    CXMLUtilities::InsertChildInOrder(m_document.SelectSingleNode(u"//DtmDevice"), element, {u"ChannelReferences"});
}

bool CDTMParameterDocument::HasExportedVariables() const
{
    return static_cast<bool>(m_document.SelectSingleNode(u"/FDT/DtmDevice/ExportedVariables"));
}
