/*
 * Implements one channel of a DTM as a COM object. Many interface methods run their work through
 * Answer, which clears the result, logs a failure and still returns S_OK; Forward adds the state
 * check and passes the call to the handler. Tag and protection are kept in the DTM's repository
 * under keys made from the channel id, so SetChannelId has to come before they are used. Protocols
 * must be added before connect requests, new parameters or new children can be accepted. The
 * owner, if there is one, can supply parameters and refuse changes.
 */
#include "framework/channels/Channel.h"

#include "framework/DTMBaseImpl.h"
#include "framework/DataSetLock.h"
#include "framework/LogFailure.h"
#include "framework/channels/ChannelInterfaces.h"
#include "framework/channels/DTMProxy.h"
#include "framework/channels/DtmDeviceList.h"
#include "platform/files/Paths.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/Repository.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

namespace {

// CHANNEL_TAG and CHANNEL_ID only hold the places that FillParameters overwrites. The document
// must have both attributes, because their values are set through queries for existing nodes.
constexpr std::u16string_view parameterTemplate =
    u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml' "
    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTChannelType><fdt:VersionInformation name=''/></FDTChannelType>"
    u"<FDTBasicChannel fdt:tag='CHANNEL_TAG' fdt:id='CHANNEL_ID'/></FDT>";
// The list starts out empty, which GetSupportedProtocolsXML reports as not initialized until
// AddSupportedProtocol has filled it.
constexpr std::u16string_view protocolTemplate =
    u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    u"<fdt:BusCategories></fdt:BusCategories></FDT>";
constexpr std::u16string_view FailSafeData = u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTFailSafeDataSchema.xml' "
                                             u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'/>";

// The asterisk accepts any element directly below FDT, so the queries don't depend on the kind of
// channel. In the template, that element is FDTBasicChannel.
constexpr std::u16string_view idQuery = u"/FDT/*/@fdt:id";
constexpr std::u16string_view tagQuery = u"/FDT/*/@fdt:tag";
constexpr std::u16string_view protectionQuery = u"/FDT/*/@protectedByChannelAssignment";
constexpr std::u16string_view frameApplicationTagQuery = u"//@frameApplicationTag";

constexpr std::u16string_view Tag = u"tag";
constexpr std::u16string_view Protection = u"protectedByChannelAssignment";
constexpr std::u16string_view FrameApplicationTag = u"frameApplicationTag";

Xml::Document LoadParameters(const Text& parameters, Validation validation)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(parameters, validation);
    const std::u16string tag = CXMLUtilities::GetNodeValue(document, tagQuery, Presence::Mandatory);
    // Checked while loading, so both ways of setting a parameter document refuse such a tag before
    // they store anything.
    if (CStringUtilities::Contains(tag, u"/"))
        throw CBaseException(SourceLocation(u"CChannel::LoadParameters"), ErrorCode::InvalidCharacterInTag, tag);
    return document;
}

} // namespace

// The channel shares the ownership of the DTM but only borrows the handler and the owner. Either
// may be null, which each use checks, and otherwise has to outlive the channel.
CChannel::CChannel(std::uint32_t typeFlags, std::shared_ptr<CDTMBaseImpl> dtm, IChannelCommunicationHandler* handler,
                   IChannelOwner* owner)
    : m_typeFlags(typeFlags)
    , m_dtm(std::move(dtm))
    , m_handler(handler)
    , m_owner(owner)
    , m_parameters(GetXMLLoader().LoadFromString(parameterTemplate))
    , m_protocols(GetXMLLoader().LoadFromString(protocolTemplate))
{
}

CChannel::~CChannel() = default;

HRESULT CChannel::QueryInterface(const Guid& iid, void** object)
{
    // COM wants the pointer cleared when an interface is refused. A null pointer skips this
    // branch, so nothing is written through it.
    if (object && !Offers(iid)) {
        *object = nullptr;
        return E_NOINTERFACE;
    }
    return ComObject::QueryInterface(iid, object);
}

// Hides interfaces that the class implements but this kind of channel doesn't have. With only the
// Communication flag, a channel offers IFdtCommunication but neither the child nor the scan
// interfaces.
bool CChannel::Offers(const Guid& iid) const
{
    if (iid == IFdtCommunication::Iid || iid == IFdtFunctionBlockData::Iid)
        return (m_typeFlags & (SubTopology | Communication)) != 0;
    if (iid == IFdtChannelSubTopology::Iid || iid == IFdtChannelSubTopology2::Iid || iid == IFdtChannelScan::Iid)
        return (m_typeFlags & SubTopology) != 0;
    // This is no promise that the interface exists: ComObject still decides about it.
    return true;
}

/// Stores the result of the work. When the work fails, the result is empty or negative.
template <typename Value, typename Work>
HRESULT CChannel::Answer(const SourceLocation& location, Value* result, const Work& work) const
{
    // A missing result pointer is the only failure that Answer reports through its HRESULT.
    if (!result)
        return E_POINTER;
    *result = {};
    // An exception ends up in the log and leaves the cleared value. A caller therefore can't tell
    // from S_OK that the work has succeeded and has to look at the result.
    LogFailure(m_dtm->GetStatus(), location, [&] { *result = work(); });
    return S_OK;
}

template <typename Work>
HRESULT CChannel::Forward(const SourceLocation& location, FdtCall call, VariantBool* result, const Work& work) const
{
    return Answer(location, result, [&] {
        // Checked within Answer, so a call that the current state forbids yields VARIANT_FALSE
        // with S_OK, just like a missing handler.
        m_dtm->GetStatus().VerifyCondition(call);
        if (!m_handler)
            throw CBaseException(location, ErrorCode::NotInitialized);
        return ToVariantBool(work(*m_handler));
    });
}

// What is stored with the instance

std::u16string CChannel::GetProperty(std::u16string_view name) const
{
    // For the id "3" and the name "tag", the key is "ChannelProperty::3::tag". SetProperty must
    // build the same key, or stored values are no longer found.
    const auto key = u"ChannelProperty::" + m_id.ToString() + u"::" + std::u16string(name);
    return ToText(m_dtm->GetPersistenceManager().GetRepository().GetItem(key)).ToString();
}

void CChannel::SetProperty(std::u16string_view name, std::u16string_view value)
{
    const auto key = u"ChannelProperty::" + m_id.ToString() + u"::" + std::u16string(name);
    m_dtm->GetPersistenceManager().GetRepository().SetItem(key, Text(value));
}

void CChannel::FillParameters(const Xml::Document& parameters) const
{
    CXMLUtilities::SetNodeValue(parameters, idQuery, m_id);
    CXMLUtilities::SetNodeValue(parameters, tagQuery, GetProperty(Tag));
    if (!IsAssignable())
        return;
    try {
        // When this throws, the next line isn't reached, and the frame application tag stays as
        // the document had it.
        CXMLUtilities::SetNodeValue(parameters, protectionQuery, GetProperty(Protection));
        CXMLUtilities::SetNodeValue(parameters, frameApplicationTagQuery, GetProperty(FrameApplicationTag));
    } catch (const std::runtime_error&) {
        // Nobody has assigned the channel yet.
    }
}

void CChannel::StoreProperties(const Xml::Document& parameters)
{
    SetProperty(Tag, CXMLUtilities::GetNodeValue(parameters, tagQuery, Presence::Mandatory));
    if (!IsAssignable())
        return;
    // The detour through bool stores one fixed spelling, which IsChannelProtected can convert
    // back.
    const bool isProtected =
        CConversions::to_bool(CXMLUtilities::GetNodeValue(parameters, protectionQuery, Presence::Mandatory));
    SetProperty(Protection, CConversions::bool_to_string(isProtected));
    const std::u16string frameTag =
        CXMLUtilities::GetNodeValue(parameters, frameApplicationTagQuery, Presence::Mandatory);
    // An empty tag doesn't erase the stored one; the earlier value stays.
    if (!frameTag.empty())
        SetProperty(FrameApplicationTag, frameTag);
}

// IChannelConfiguration

HRESULT CChannel::SetParameterXML(const Text& parameters)
{
    // Without an id, the properties would land under a key that doesn't belong to this channel.
    if (m_id.IsEmpty())
        return ToResult(ErrorCode::NotInitialized);
    VariantBool isProtected = VARIANT_FALSE;
    // The HRESULT can be ignored, because a failure leaves VARIANT_FALSE in the variable.
    IsChannelProtected(&isProtected);
    if (IsTrue(isProtected))
        return ToResult(ErrorCode::ChannelProtected);

    // The member is assigned only after loading has succeeded, so unreadable XML or a refused tag
    // keeps the old document. Whatever the cause, the caller gets InvalidXml and the log has the
    // details. Unlike SetChannelParameters, this loads without validation.
    const bool isStored = LogFailure(m_dtm->GetStatus(), SourceLocation(), [&] {
        m_parameters = LoadParameters(parameters, Validation::Off);
        StoreProperties(m_parameters);
        return true;
    });
    return isStored ? S_OK : ToResult(ErrorCode::InvalidXml);
}

HRESULT CChannel::GetParameterXML(Text* parameters)
{
    // A null pointer passes this check and gets E_POINTER from Answer.
    if (parameters && m_id.IsEmpty()) {
        *parameters = {};
        return ToResult(ErrorCode::NotInitialized);
    }
    return Answer(SourceLocation(), parameters, [&] {
        // SetChannelTag and SetChannelParameters write only to the repository, so the document is
        // brought up to date before it is returned.
        FillParameters(m_parameters);
        return m_parameters.ToXml();
    });
}

HRESULT CChannel::IsChannelProtected(VariantBool* isProtected)
{
    // The repository isn't asked about a channel that can't be assigned; such a channel is never
    // protected.
    return Answer(SourceLocation(), isProtected,
                  [&] { return ToVariantBool(IsAssignable() && CConversions::to_bool(GetProperty(Protection))); });
}

HRESULT CChannel::GetChannelTypeFlags(std::uint32_t* flags)
{
    return Answer(SourceLocation(), flags, [&] { return m_typeFlags; });
}

HRESULT CChannel::GetChannelId(Text* channelId)
{
    return Answer(SourceLocation(), channelId, [&] { return m_id; });
}

HRESULT CChannel::SetChannelId(const Text& channelId)
{
    const SourceLocation location(u"CChannel::SetChannelId");
    // The same id may be set again without a warning. A different one is ignored, also with S_OK,
    // because the stored properties are tied to the first id.
    if (channelId == m_id)
        return S_OK;
    if (!m_id.IsEmpty()) {
        GetLogger().Log(LogLevel::Warning, m_dtm->GetStatus().GetTag(), location, u"Channel ID ignored. Already set!");
        return S_OK;
    }
    LogFailure(m_dtm->GetStatus(), location, [&] {
        CXMLUtilities::SetNodeValue(m_parameters, idQuery, channelId);
        // Has to precede StoreProperties, which builds its keys from this member.
        m_id = channelId;
        StoreProperties(m_parameters);
    });
    return S_OK;
}

HRESULT CChannel::GetChannelTag(Text* tag)
{
    return Answer(SourceLocation(), tag, [&] { return GetProperty(Tag); });
}

HRESULT CChannel::SetChannelTag(const Text& tag)
{
    LogFailure(m_dtm->GetStatus(), SourceLocation(), [&] { SetProperty(Tag, tag); });
    return S_OK;
}

HRESULT CChannel::GetSupportedProtocolsXML(Text* protocols)
{
    const SourceLocation location(u"CChannel::GetSupportedProtocolsXML");
    if (protocols && !m_protocols.SelectSingleNode(u"//fdt:BusCategory")) {
        *protocols = {};
        return ToResult(ErrorCode::NotInitialized);
    }
    return Answer(location, protocols, [&] {
        const Text xml = m_protocols.ToXml();
        // A document that fails the validation is only logged and is returned nevertheless.
        LogFailure(m_dtm->GetStatus(), location,
                   [&] { GetXMLLoader().Validate(location.ToString(), xml, Validation::On); });
        return xml;
    });
}

HRESULT CChannel::AddSupportedProtocol(const Text& protocolId, const Text& protocolName)
{
    LogFailure(m_dtm->GetStatus(), SourceLocation(), [&] {
        // Each call appends a category with one communication type inside it, so a protocol should
        // be added just once.
        const Xml::Node category =
            CXMLUtilities::AddElement(m_protocols.SelectSingleNode(u"//fdt:BusCategories"), u"fdt:BusCategory",
                                      {{u"busCategory", protocolId}, {u"busCategoryName", protocolName}});
        CXMLUtilities::AddElement(
            category, u"fdt:CommunicationTypeEntry",
            {{u"communicationType", CommunicationTypeToString(Fdt::CommunicationType::Supported)}});
    });
    return S_OK;
}

bool CChannel::HasProtocol(std::u16string_view protocolId) const
{
    return std::ranges::any_of(m_protocols.SelectNodes(u"//@busCategory"), [&](const Xml::Node& known) {
        // The letter case is ignored, so an id in lower case finds an entry in upper case.
        return CStringUtilities::AreEqual(known.Value(), protocolId, true);
    });
}

// IFdtChannel

HRESULT CChannel::GetChannelPath(Text* path)
{
    return Answer(SourceLocation(), path, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::FdtChannel);
        // The system tag "Device" and the channel id "CH1" give "Device/CH1".
        return JoinWithSlash(m_dtm->GetStatus().GetSystemTag(), m_id);
    });
}

HRESULT CChannel::GetChannelParameters(const Text&, const Text& protocolId, Text* parameters)
{
    const SourceLocation location(u"CChannel::GetChannelParameters");
    // The return type is spelled out because the branches return values of different types.
    return Answer(location, parameters, [&]() -> Text {
        m_dtm->GetStatus().VerifyCondition(FdtCall::FdtChannel);
        // The owner is asked first. "UNSUPPORTED" in any letter case yields an empty text, and
        // other text is passed on as it is. An empty answer, or no owner, leaves the answer to the
        // channel.
        const Text answer = m_owner ? m_owner->GetChannelParameters(m_id, protocolId) : Text();
        if (CStringUtilities::AreEqual(answer, u"UNSUPPORTED", true))
            return u"";
        if (!answer.IsEmpty())
            return answer;
        if (HasProtocol(protocolId)) {
            Text own;
            GetParameterXML(&own);
            return own;
        }

        GetLogger().Log(LogLevel::Warning, m_dtm->GetStatus().GetTag(), location,
                        u"Protocol is not supported. Did you forget to call AddSupportedProtocol()?");
        // A protocol that isn't listed still gets the id and the properties, but in a fresh
        // template, so nothing else from the channel's own document is given out.
        const Xml::Document document = GetXMLLoader().LoadFromString(parameterTemplate);
        FillParameters(document);
        return document.ToXml();
    });
}

HRESULT CChannel::SetChannelParameters(const Text&, const Text& protocolId, const Text& parameters,
                                       VariantBool* accepted)
{
    const SourceLocation location(u"CChannel::SetChannelParameters");
    const HRESULT result = Answer(location, accepted, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::FdtChannel);
        // The lock lasts until the end of the lambda and so covers the checks, the storing and the
        // publishing.
        const CDataSetLock lock(m_dtm->GetPersistenceManager());
        if (!lock)
            throw CBaseException(location, ErrorCode::DataSetNotLockable);
        const Xml::Document document = LoadParameters(parameters, Validation::On);
        // Parameters meant for another channel are turned away before the owner sees them.
        if (CXMLUtilities::GetNodeValue(document, idQuery) != m_id)
            throw CBaseException(location, ErrorCode::InvalidXml, parameters);
        // The owner decides before anything is stored, so its refusal leaves the properties
        // unchanged.
        if (m_owner && !m_owner->AcceptChannelParameters(m_id, protocolId, parameters))
            throw CBaseException(location, ErrorCode::ChannelParametersNotAccepted, m_id);
        if (!HasProtocol(protocolId))
            throw CBaseException(location, ErrorCode::ProtocolNotSupported, protocolId);
        StoreProperties(document);
        // Comes after the storing, so that the new values are part of what is published.
        m_dtm->GetPersistenceManager().Publish();
        return VARIANT_TRUE;
    });
    // Every failure above ends here with the same general message; the particular cause is only in
    // the log. With a null pointer, Answer has returned E_POINTER and no error is signalled.
    if (accepted && !IsTrue(*accepted)) {
        const CBaseException refusal(location, ErrorCode::ChannelParametersNotAccepted);
        m_dtm->GetNotification().SignalError(refusal.GetErrorText());
    }
    return result;
}

// IFdtChannelSubTopology, IFdtChannelSubTopology2

HRESULT CChannel::ScanRequest(const Text& invokeId, VariantBool* accepted)
{
    return Forward(SourceLocation(), FdtCall::SubTopologyScanRequest, accepted,
                   [&](auto& handler) { return handler.ScanRequest(invokeId); });
}

HRESULT CChannel::ValidateAddChild(const Text& systemTag, VariantBool* allowed)
{
    const SourceLocation location(u"CChannel::ValidateAddChild");
    return Answer(location, allowed, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::ValidateAddChild);
        CDTMProxy child(m_dtm->GetContainerServices(), systemTag);
        // Comes before the container is asked about the child's protocols. The removal and the
        // child reports do without it.
        child.LoadDTM();
        const auto protocols = m_protocols.SelectNodes(u"//@busCategory");
        // One common protocol is enough. As long as none has been added, every child is refused.
        const bool isSupported = std::ranges::any_of(protocols, [&](const Xml::Node& protocol) {
            return m_dtm->GetContainerServices().IsProtocolRequired(systemTag, protocol.Value());
        });
        if (!isSupported)
            throw CBaseException(location, ErrorCode::ProtocolNotSupported);
        // Without an owner nobody can approve the child, so the answer is no.
        return ToVariantBool(m_owner && m_owner->ValidateChild(m_id, child, ChildChange::Added));
    });
}

HRESULT CChannel::ValidateRemoveChild(const Text& systemTag, VariantBool* allowed)
{
    return Answer(SourceLocation(), allowed, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::ValidateRemoveChild);
        CDTMProxy child(m_dtm->GetContainerServices(), systemTag);
        return ToVariantBool(m_owner && m_owner->ValidateChild(m_id, child, ChildChange::Removed));
    });
}

HRESULT CChannel::OnAddChild(const Text& systemTag)
{
    return ReportChild(SourceLocation(), FdtCall::OnAddChild, systemTag, ChildChange::Added);
}

HRESULT CChannel::OnRemoveChild(const Text& systemTag)
{
    return ReportChild(SourceLocation(), FdtCall::OnRemoveChild, systemTag, ChildChange::Removed);
}

HRESULT CChannel::ReportChild(const SourceLocation& location, FdtCall call, const Text& systemTag, ChildChange change)
{
    // These calls have no result that could carry a refusal. A forbidden state or an exception
    // from the owner is logged, and the frame still gets S_OK.
    LogFailure(m_dtm->GetStatus(), location, [&] {
        m_dtm->GetStatus().VerifyCondition(call);
        CDTMProxy child(m_dtm->GetContainerServices(), systemTag);
        if (m_owner)
            m_owner->OnChildChanged(m_id, child, change);
    });
    return S_OK;
}

HRESULT CChannel::SetChildrenAddresses(const Text& devices, Text* addressedDevices)
{
    const SourceLocation location(u"CChannel::SetChildrenAdresses");
    return Answer(location, addressedDevices, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::SetChildrenAddresses);
        if (!m_owner)
            throw CBaseException(location, ErrorCode::NotInitialized);
        CDtmDeviceList list(devices);
        // The owner works on the list itself, so what it leaves there is the answer.
        m_owner->SetChildrenAddresses(m_id, list);
        const std::u16string xml = list.GetXML();
        // An exception from this validation isn't caught on the spot, unlike in
        // GetSupportedProtocolsXML, so an invalid list leads to an empty text.
        GetXMLLoader().Validate(location.ToString(), xml, Validation::On);
        return xml;
    });
}

// IFdtCommunication

HRESULT CChannel::Abort(const Text& abort)
{
    // The interface has no result for this call, but Forward needs a place to write one. The value
    // is dropped, so S_OK is returned even when no handler exists.
    VariantBool done = VARIANT_FALSE;
    return Forward(SourceLocation(), FdtCall::Abort, &done, [&](auto& handler) {
        handler.Abort(abort);
        return true;
    });
}

HRESULT CChannel::ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                                 const Text& request, VariantBool* accepted)
{
    const SourceLocation location(u"CChannel::ConnectRequest");
    return Forward(location, FdtCall::ConnectRequest, accepted, [&](auto& handler) {
        // The handler is never asked to connect with a protocol that the channel doesn't list; the
        // request is answered with VARIANT_FALSE.
        if (!HasProtocol(protocolId))
            throw CBaseException(location, ErrorCode::ProtocolNotSupported, protocolId);
        return handler.ConnectRequest(events, invokeId, protocolId, request);
    });
}

HRESULT CChannel::DisconnectRequest(const Text& invokeId, const Text& request, VariantBool* accepted)
{
    return Forward(SourceLocation(), FdtCall::DisconnectRequest, accepted,
                   [&](auto& handler) { return handler.DisconnectRequest(invokeId, request); });
}

HRESULT CChannel::TransactionRequest(const Text& invokeId, const Text& request, VariantBool* accepted)
{
    return Forward(SourceLocation(), FdtCall::TransactionRequest, accepted,
                   [&](auto& handler) { return handler.TransactionRequest(invokeId, request); });
}

HRESULT CChannel::GetSupportedProtocols(Text* protocols)
{
    return Answer(SourceLocation(), protocols, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::GetSupportedProtocols);
        Text xml;
        // Its HRESULT isn't passed on. When no protocol has been added, the text stays empty and
        // the caller gets S_OK.
        GetSupportedProtocolsXML(&xml);
        return xml;
    });
}

HRESULT CChannel::SequenceBegin(const Text& sequence, VariantBool* accepted)
{
    return Forward(SourceLocation(), FdtCall::SequenceBegin, accepted,
                   [&](auto& handler) { return handler.SequenceBegin(sequence); });
}

HRESULT CChannel::SequenceStart(const Text& sequence, VariantBool* accepted)
{
    return Forward(SourceLocation(), FdtCall::SequenceStart, accepted,
                   [&](auto& handler) { return handler.SequenceStart(sequence); });
}

HRESULT CChannel::SequenceEnd(const Text& sequence, VariantBool* accepted)
{
    return Forward(SourceLocation(), FdtCall::SequenceEnd, accepted,
                   [&](auto& handler) { return handler.SequenceEnd(sequence); });
}

// IFdtFunctionBlockData: the channel has no function blocks.

HRESULT CChannel::SelectFBInstance(const Text&, VariantBool* selected)
{
    return Answer(SourceLocation(), selected, [&] {
        // A forbidden state gives the same VARIANT_FALSE as the regular answer; only the log tells
        // them apart.
        m_dtm->GetStatus().VerifyCondition(FdtCall::FunctionBlockData);
        return VARIANT_FALSE;
    });
}

HRESULT CChannel::GetFailSafeData(const Text&, Text* failSafeData)
{
    return Answer(SourceLocation(), failSafeData, [&] {
        m_dtm->GetStatus().VerifyCondition(FdtCall::FunctionBlockData);
        // This is a document without content rather than an empty text, which would look like a
        // failed call.
        return FailSafeData;
    });
}

// IFdtChannelScan

HRESULT CChannel::ScanRequest(const Text& invokeId, const Text& request, VariantBool* accepted)
{
    // Unlike the overload with an invoke id alone, this one takes a request document. Each has its
    // own state check and its own handler method, so they must not be swapped.
    return Forward(SourceLocation(), FdtCall::ChannelScanRequest, accepted,
                   [&](auto& handler) { return handler.ChannelScanRequest(invokeId, request); });
}

HRESULT CChannel::CancelAction(const Text& invokeId, VariantBool* cancelled)
{
    // VARIANT_FALSE can mean that the handler declined, that there is no handler or that the state
    // forbids the call.
    return Forward(SourceLocation(), FdtCall::ChannelScanCancelAction, cancelled,
                   [&](auto& handler) { return handler.CancelAction(invokeId); });
}
