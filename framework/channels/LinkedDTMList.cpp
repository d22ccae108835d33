/*
 * Keeps a snapshot of each instance below a channel. Every read or write uses a short-lived
 * CDTMProxy, so no entry holds on to its instance between calls.
 */
#include "framework/channels/LinkedDTMList.h"

#include "framework/BusInformation.h"
#include "framework/channels/DTMProxy.h"
#include "interfaces/ContainerServices.h"
#include "runtime/BaseException.h"
#include "runtime/XMLUtilities.h"

#include <utility>

CLinkedDTM::CLinkedDTM(IContainerServices& container, Text systemTag, std::unique_ptr<CBusInformation> busInformation)
    : m_container(&container), m_systemTag(std::move(systemTag)), m_busInformation(std::move(busInformation))
{
    Load();
}

// Defaulted here, where CBusInformation is complete, as the unique_ptr needs that to delete it.
CLinkedDTM::CLinkedDTM(CLinkedDTM&&) noexcept = default;
CLinkedDTM& CLinkedDTM::operator=(CLinkedDTM&&) noexcept = default;
CLinkedDTM::~CLinkedDTM() = default;

void CLinkedDTM::Load()
{
    const CDTMParameterDocument document = CDTMProxy(*m_container, m_systemTag).GetParameterDocument();
    std::u16string tag =
        CXMLUtilities::GetNodeValue(document.GetDocument(), u"//DtmDevice/@fdt:tag", Presence::Mandatory);
    std::u16string name = CXMLUtilities::GetNodeValue(
        document.GetDocument(), u"//fdt:DtmDeviceType/fdt:VersionInformation/@name", Presence::Mandatory);
    // Runs before the tag and name are assigned, so if it throws, both keep their old values.
    document.GetBusInformation(*m_busInformation);
    m_tag = std::move(tag);
    m_name = std::move(name);
}

std::u16string CLinkedDTM::GetBusInformation() const
{
    return m_busInformation->WriteToXML();
}

void CLinkedDTM::SetBusInformation(std::u16string_view xml)
{
    // Works on a copy, so a parse error or a refusal leaves the current bus information untouched.
    auto busInformation = m_busInformation->Clone();
    busInformation->Parse(xml);
    CDTMProxy(*m_container, m_systemTag).SetBusInformation(*busInformation);
    m_busInformation = std::move(busInformation);
    try {
        Load();
    } catch (...) {
        LogCurrentException(u""); // The instance has taken its new address all the same.
    }
}

void CLinkedDTMList::Refresh(const Text& systemTag, const Text& channelPath, std::u16string_view protocolId)
{
    const SourceLocation location(u"CLinkedDTMList::Refresh");
    Clear();
    for (const Text& child : m_container.GetLinkedDTMs(systemTag, channelPath)) {
        auto busInformation = CreateBusInformation(protocolId);
        // An unknown protocol ends the whole refresh, as it would fail for every child.
        if (!busInformation)
            throw CBaseException(location, ErrorCode::ProtocolNotSupported, protocolId);
        try {
            // The constructor queries the instance, and if that throws, no entry is added. With
            // children A, B and C where B fails, index 1 is C.
            m_entries.emplace_back(m_container, child, std::move(busInformation));
        } catch (...) {
            LogCurrentException(u"", location);
        }
    }
}

// The reference is valid only until the next Refresh or Clear.
CLinkedDTM& CLinkedDTMList::GetAt(std::size_t index)
{
    if (index >= m_entries.size())
        throw CBaseException(ErrorCode::InvalidIndex);
    return m_entries[index];
}
