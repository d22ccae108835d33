/*
 * Keeps one connection to a channel and matches the channel's events with the requests that caused
 * them. A request is entered in m_pendingRequests before the channel is called. An answer or an
 * abort passes it through m_responses to the waiting thread, while a refusal or a timeout drops
 * it. The connection, the requests and the initialized flag share m_lock, and because that lock is
 * let go between steps, later steps check the state again. Initialize must come before any
 * request, and Terminate takes things down in the opposite order.
 */
#include "framework/hart/CommunicationProviderEx.h"

#include "framework/LogFailure.h"
#include "interfaces/FdtInterfaceAccess.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Format.h"
#include "runtime/CommunicationErrorXml.h"
#include "runtime/Conversions.h"
#include "runtime/GIT.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"
#include "runtime/XmlBuilder.h"

#include <utility>

namespace {

constexpr std::u16string_view communicationErrorSchema = u"x-schema:DTMCommunicationErrorSchema";
/// Some channels return this when no connection was made.
constexpr std::u16string_view nullReference = u"00000000-0000-0000-0000-000000000000";

// None and Lost give the same instance state. What tells them apart for the instance is the note
// that goes with the change.
DtmState StateFor(Connection::State connection)
{
    switch (connection) {
    case Connection::State::Connecting:
        return DtmState::GoingOnline;
    case Connection::State::Connected:
        return DtmState::Online;
    case Connection::State::Disconnecting:
        return DtmState::GoingOffline;
    case Connection::State::None:
    case Connection::State::Lost:
        break;
    }
    return DtmState::CommunicationSet;
}

// A call can fail in two ways: by its result, or by succeeding while the channel sets accepted to
// false. The result is checked first because the flag means nothing after a failed call.
void CheckAccepted(const SourceLocation& location, HRESULT result, VariantBool accepted)
{
    if (Failed(result))
        throw CBaseException(location, ErrorCode::CaughtComError, Format(u"%d", result));
    if (!IsTrue(accepted))
        throw CBaseException(location, ErrorCode::RequestDenied);
}

// An empty document gives the version 0.0.0.0. Otherwise major and minor are always converted,
// while a missing release or build counts as 0: major 1 and minor 2 alone give 1.2.0.0.
SchemaVersion ReadParentVersion(const Text& parentInformation)
{
    if (parentInformation.IsEmpty())
        return {};
    const Xml::Document document =
        GetXMLLoader().LoadFromString(parentInformation, Validation::Off, GetFdtCommonNamespaceManager());
    const auto read = [&](std::u16string_view name) {
        return CXMLUtilities::GetAttributeValue(document, u"//dtmInfo:FDTVersion", name);
    };
    const auto readOptional = [&](std::u16string_view name) {
        const std::u16string number = read(name);
        return number.empty() ? 0 : CConversions::to_ulong(number);
    };
    return {CConversions::to_ulong(read(u"major")), CConversions::to_ulong(read(u"minor")), readOptional(u"release"),
            readOptional(u"build")};
}

/// Returns an empty text when the channel has made no connection.
Text ReadReference(const Text& response)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(response);
    // The attribute may stand with or without the namespace prefix. The first query that finds a
    // value decides, so a null reference found there ends the search with an empty text.
    for (const auto query : {u"//@communicationReference", u"//@fftypes:communicationReference"}) {
        const std::u16string reference = CXMLUtilities::GetNodeValue(document, query);
        if (!reference.empty())
            return reference == nullReference ? Text() : Text(reference);
    }
    return {};
}

// An empty communicationError attribute counts as no error, just like a missing one. A response
// that can't be loaded isn't handled here but by the caller.
bool IsWithoutError(const Text& response)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(response);
    return CXMLUtilities::GetNodeValue(document, u"//@communicationError").empty();
}

Text BuildFinalAbort(const Text& communicationReference)
{
    CXmlBuilder builder;
    builder.AddElement(u"FDT");
    builder.AddElement(u"Abort");
    builder.SetAttribute(u"communicationReference", communicationReference);
    return u"<?xml version='1.0' ?>" + builder.GetXml();
}

} // namespace

CCommunicationProviderEx::CCommunicationProviderEx(IDTMStatus& status, IFdtInterfaceAccess& frame)
    : m_status(status), m_frame(frame)
{
    CCommunicationEventsProxy::Register();
}

// The body runs before the members are destroyed. Releasing the proxy waits for events still
// running in this object, which would otherwise use a destroyed lock or map.
CCommunicationProviderEx::~CCommunicationProviderEx()
{
    ReleaseEventsProxy();
}

void CCommunicationProviderEx::Initialize()
{
    CreateEventsProxy();
    // The flag below comes last: once another thread sees it, requests are let through, and by
    // then their answers must have a place to go.
    m_responses.SetEnabled(true);
    const std::lock_guard lock(m_lock);
    m_isInitialized = true;
}

void CCommunicationProviderEx::CreateEventsProxy()
{
    // A cookie other than 0 means that the proxy is already registered, so a repeated Initialize
    // keeps it.
    if (m_events != 0)
        return;
    const SourceLocation location(u"CCommunicationProviderEx::CreateEventsProxy");
    LogFailure(m_status, location, [&] {
        const auto proxy =
            ClassRegistry::Instance().CreateInstance<IEventsProxyControl>(CCommunicationEventsProxy::ClassId);
        // The sink is set before the proxy is registered, so an event that comes through the
        // registered interface finds its receiver.
        ThrowIfFailed(proxy->SetEventSink(this));
        m_eventsProxy = proxy;
        m_events = GetGIT().RegisterInterface(proxy.Query<IFdtCommunicationEvents>().Get());
    });
}

void CCommunicationProviderEx::ReleaseEventsProxy()
{
    // Revoking comes first, so that later connects can't fetch the proxy from the table. A channel
    // may still hold the proxy, and ReleaseEventSink cuts that path. Both exchanges leave an empty
    // value behind, so the destructor can call this again after Terminate.
    GetGIT().RevokeInterface(m_events.exchange(0));
    if (const auto proxy = std::exchange(m_eventsProxy, nullptr))
        proxy->ReleaseEventSink();
}

void CCommunicationProviderEx::Terminate()
{
    Text reference;
    Requests open;
    {
        const std::lock_guard lock(m_lock);
        // Whoever clears the flag does the work, and a second call returns here.
        // RegisterPendingRequest checks the flag under the same lock, so no request can be added
        // after the open ones are taken out below.
        if (!std::exchange(m_isInitialized, false))
            return;
        // The reference must be copied before EndConnection empties it, because the final abort
        // names it.
        reference = m_connection.reference;
        open = EndConnection(Connection::State::None);
    }

    const SourceLocation location(u"CCommunicationProviderEx::Terminate");
    FollowConnectionOrLog(location);
    // Old responses are cleared before the failed requests are added. The other way round, the
    // failures would be cleared too and their waiting threads would not learn of them.
    m_responses.Clear();
    FailRequests(std::move(open));
    m_responses.SetEnabled(false);

    if (!reference.IsEmpty()) {
        LogFailure(m_status, location, [&] {
            // The frame is asked directly, since GetChannel would throw NotInitialized by now. The
            // frame may have no channel left, and then there is nobody to tell.
            if (const auto channel = m_frame.GetFdtCommunication())
                channel->Abort(BuildFinalAbort(reference));
        });
    }
    // This comes last because it may wait for an event that is still running. Such an event no
    // longer finds a pending request, and OnAbort returns at the cleared flag.
    ReleaseEventsProxy();
}

// Requests

ComPtr<IFdtCommunication> CCommunicationProviderEx::GetChannel(const SourceLocation& location, FdtCall call) const
{
    {
        const std::lock_guard lock(m_lock);
        if (!m_isInitialized)
            throw CBaseException(location, ErrorCode::NotInitialized);
    }
    // The lock has been let go here, so Terminate may run between this check and the channel call.
    // That is why RegisterPendingRequest tests the flag once more.
    m_status.VerifyCondition(call);
    auto channel = m_frame.GetFdtCommunication();
    if (!channel)
        throw CBaseException(location, ErrorCode::InvalidCommunicationPointer);
    return channel;
}

void CCommunicationProviderEx::ConnectRequest(const Text& invokeId, const Text& protocolId, const Text& request)
{
    const SourceLocation location(u"CCommunicationProviderEx::ConnectRequest");
    const auto channel = GetChannel(location, FdtCall::ConnectRequest);
    // The channel answers through these events.
    const auto events = GetGIT().GetInterface<IFdtCommunicationEvents>(m_events);
    if (!events)
        throw CBaseException(location, ErrorCode::InvalidCommunicationPointer);

    const RequestItem item{.kind = RequestItem::Kind::Connect, .invokeId = invokeId};
    Send(location, item, u"Connect Request", request, [&](VariantBool* accepted) {
        return channel->ConnectRequest(events.Get(), invokeId, protocolId, request, accepted);
    });
}

void CCommunicationProviderEx::DisconnectRequest(const Text& invokeId, const Text& request)
{
    const SourceLocation location(u"CCommunicationProviderEx::DisconnectRequest");
    const auto channel = GetChannel(location, FdtCall::DisconnectRequest);
    const RequestItem item{.kind = RequestItem::Kind::Disconnect, .invokeId = invokeId};
    Send(location, item, u"Disconnect Request", request,
         [&](VariantBool* accepted) { return channel->DisconnectRequest(invokeId, request, accepted); });
}

void CCommunicationProviderEx::TransactionRequest(const Text& invokeId, const Text& request, Answers answers)
{
    const SourceLocation location(u"CCommunicationProviderEx::TransactionRequest");
    const auto channel = GetChannel(location, FdtCall::TransactionRequest);
    const RequestItem item{
        .kind = RequestItem::Kind::Transaction, .invokeId = invokeId, .isKept = answers == Answers::Many};
    Send(location, item, u"Transaction Request", request,
         [&](VariantBool* accepted) { return channel->TransactionRequest(invokeId, request, accepted); });
}

/// The answer may come before the channel returns, so the request is noted before it is sent.
template <typename Call>
void CCommunicationProviderEx::Send(const SourceLocation& location, const RequestItem& request,
                                    std::u16string_view message, const Text& document, const Call& call)
{
    // This stands outside the try block on purpose. If it throws, for instance AlreadyConnected,
    // nothing was noted, and the handler below would mark the existing connection as Lost and
    // cancel an earlier request with the same id.
    RegisterPendingRequest(location, request);
    try {
        // The instance goes to GoingOnline or GoingOffline before the channel is called. An answer
        // that arrives during the call then moves it on from there.
        FollowConnection();
        LogRequest(location, message, document);
        VariantBool accepted = VARIANT_FALSE;
        const HRESULT result = call(&accepted);
        CheckAccepted(location, result, accepted);
    } catch (...) {
        // This makes the connection Lost and passes the error on as the note. CancelPendingRequest
        // resets a connection only while it is Connecting, so it leaves Lost as it is. A refused
        // disconnect skips this step and goes back to Connected there.
        if (request.kind == RequestItem::Kind::Connect)
            HandleCommunicationError(Fdt::CommunicationError::NoConnection);
        CancelPendingRequest(request.invokeId);
        throw;
    }
}

void CCommunicationProviderEx::SequenceBegin(const Text& sequence)
{
    SendSequence(SourceLocation(), FdtCall::SequenceBegin, &IFdtCommunication::SequenceBegin, sequence);
}

void CCommunicationProviderEx::SequenceStart(const Text& sequence)
{
    SendSequence(SourceLocation(), FdtCall::SequenceStart, &IFdtCommunication::SequenceStart, sequence);
}

void CCommunicationProviderEx::SequenceEnd(const Text& sequence)
{
    SendSequence(SourceLocation(), FdtCall::SequenceEnd, &IFdtCommunication::SequenceEnd, sequence);
}

// A sequence call has no answering event, so no pending request is noted: the accepted flag is the
// whole answer. It needs a connection that has a reference, and it leaves the connection as it is.
void CCommunicationProviderEx::SendSequence(const SourceLocation& location, FdtCall call, SequenceMethod method,
                                            const Text& sequence)
{
    const auto channel = GetChannel(location, call);
    if (GetConnection().reference.IsEmpty())
        throw CBaseException(location, ErrorCode::InvalidCommunicationReference);
    VariantBool accepted = VARIANT_FALSE;
    const HRESULT result = (channel.Get()->*method)(sequence, &accepted);
    CheckAccepted(location, result, accepted);
}

Text CCommunicationProviderEx::GetSupportedProtocols() const
{
    const SourceLocation location(u"CCommunicationProviderEx::GetSupportedProtocols");
    Text protocols;
    const HRESULT result = GetChannel(location, FdtCall::GetSupportedProtocols)->GetSupportedProtocols(&protocols);
    // This method has no accepted flag. Passing VARIANT_TRUE leaves just the check of the result.
    CheckAccepted(location, result, VARIANT_TRUE);
    return protocols;
}

void CCommunicationProviderEx::Abort(const Text& abort)
{
    const SourceLocation location(u"CCommunicationProviderEx::Abort");
    Requests open;
    {
        const std::lock_guard lock(m_lock);
        // The connection ends here before the channel is looked up. When the channel is missing
        // and GetChannel throws, the waiting threads have already been released.
        open = EndConnection(Connection::State::None);
    }
    FollowConnectionOrLog(location);
    FailRequests(std::move(open));
    // This throws when the channel has gone meanwhile.
    const auto channel = GetChannel(location, FdtCall::Abort);
    LogRequest(location, u"Abort Request", abort);
    channel->Abort(abort);
}

void CCommunicationProviderEx::ResetConnection()
{
    Requests open;
    {
        const std::lock_guard lock(m_lock);
        // The swap empties the map in one step under the lock. An answer that arrives afterwards
        // finds no request and is dropped, so it can't end a request that is failed below.
        open.swap(m_pendingRequests);
    }
    m_responses.Clear();
    FailRequests(std::move(open)); // Another thread may be about to wait for one of them.
}

WaitResult CCommunicationProviderEx::WaitForResponse(const Text& invokeId, RequestItem& request,
                                                     std::chrono::milliseconds timeout)
{
    const WaitResult result = m_responses.Wait(invokeId, request, timeout);
    // A request that got no answer is cancelled, so that a late answer finds nothing. One sent
    // with Answers::Many stays open, because a quiet period doesn't end it. With an empty invokeId
    // nothing is cancelled.
    if (result != WaitResult::Received && !invokeId.IsEmpty() && !IsPendingRequestKept(invokeId))
        CancelPendingRequest(invokeId);
    return result;
}

void CCommunicationProviderEx::LogRequest(const SourceLocation& location, std::u16string_view message,
                                          const Text& document) const
{
    if (GetLogger().IsWritten(LogLevel::LibraryTrace))
        GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), location, message, document);
}

// Requests that wait for their answer

void CCommunicationProviderEx::RegisterPendingRequest(const SourceLocation& location, const RequestItem& request)
{
    const std::lock_guard lock(m_lock);
    if (!m_isInitialized)
        throw CBaseException(location, ErrorCode::NotInitialized);

    // The reference, not the state, tells whether there is a connection. It is still empty while
    // Connecting, so a transaction is refused then, and it is still set while Disconnecting.
    const bool isConnected = !m_connection.reference.IsEmpty();
    if (request.kind == RequestItem::Kind::Connect) {
        if (isConnected)
            throw CBaseException(location, ErrorCode::AlreadyConnected);
        m_connection.state = Connection::State::Connecting;
    } else if (!isConnected) {
        throw CBaseException(location, ErrorCode::InvalidCommunicationReference);
    } else if (request.kind == RequestItem::Kind::Disconnect) {
        m_connection.state = Connection::State::Disconnecting;
    }
    // The state and the entry change under one lock, so an event sees both or neither. A request
    // with an id that is already pending replaces the earlier entry.
    m_pendingRequests.insert_or_assign(request.invokeId, request);
}

// Gives the caller a copy. A kept request stays in the map, untouched by the answer, for the next
// event. Others are removed, so a second answer with the same id gets nullopt.
std::optional<RequestItem> CCommunicationProviderEx::TakePendingRequest(const Text& invokeId)
{
    const std::lock_guard lock(m_lock);
    const auto found = m_pendingRequests.find(invokeId);
    if (found == m_pendingRequests.end())
        return std::nullopt;
    RequestItem request = found->second;
    if (!request.isKept)
        m_pendingRequests.erase(found);
    return request;
}

/// Call it when nobody wants the answer any more. A connection that was being made or ended gets its former state back.
void CCommunicationProviderEx::CancelPendingRequest(const Text& invokeId)
{
    {
        const std::lock_guard lock(m_lock);
        // For an unknown id the extracted entry is empty. Then neither condition below holds and
        // the connection stays as it is.
        const auto entry = m_pendingRequests.extract(invokeId);
        const auto isOpen = [&](RequestItem::Kind kind) { return !entry.empty() && entry.mapped().kind == kind; };
        // The state is tested as well as the kind, because an event may have changed it already.
        // If the channel has aborted and the connection is Lost, an old disconnect request must
        // not turn it back to Connected.
        if (isOpen(RequestItem::Kind::Connect) && m_connection.state == Connection::State::Connecting)
            m_connection = {};
        // The reference was kept while Disconnecting, so setting the state is enough to restore
        // the connection.
        if (isOpen(RequestItem::Kind::Disconnect) && m_connection.state == Connection::State::Disconnecting)
            m_connection.state = Connection::State::Connected;
    }
    // The answer may have been added between the end of the wait and the removal above. Without
    // this it would stay in the buffer with nobody to fetch it.
    m_responses.DiscardResponse(invokeId);
    // Send calls this while it handles an exception. A failure to change the state is logged here,
    // so that the caller gets the original exception.
    FollowConnectionOrLog(SourceLocation());
}

bool CCommunicationProviderEx::IsPendingRequestKept(const Text& invokeId) const
{
    const std::lock_guard lock(m_lock);
    const auto found = m_pendingRequests.find(invokeId);
    return found != m_pendingRequests.end() && found->second.isKept;
}

// Wakes the waiting threads with requests whose isAnswered was not set here, which is how they
// tell a failure from an answer. The requests must already be out of m_pendingRequests, or an
// event could end them a second time.
void CCommunicationProviderEx::FailRequests(Requests requests)
{
    for (auto& [invokeId, request] : requests)
        m_responses.AddResponse(std::move(request));
}

// The connection

bool CCommunicationProviderEx::IsConnected() const
{
    {
        const std::lock_guard lock(m_lock);
        if (!m_isInitialized)
            return false;
    }
    // This asks the instance, not m_connection. The two can differ for a moment while another
    // thread is in FollowConnection.
    return m_status.GetState() == DtmState::Online;
}

Connection CCommunicationProviderEx::GetConnection() const
{
    const std::lock_guard lock(m_lock);
    return m_connection;
}

SchemaVersion CCommunicationProviderEx::GetParentSchemaVersion() const
{
    const std::lock_guard lock(m_lock);
    return m_parentVersion;
}

CCommunicationProviderEx::Requests CCommunicationProviderEx::EndConnection(Connection::State state)
{
    // Naming just the state empties the reference too. From then on, transactions and disconnects
    // are refused until a new connect succeeds.
    m_connection = {.state = state};
    return std::exchange(m_pendingRequests, {});
}

// Leaves the pending requests alone, unlike EndConnection. Its callers, Send and
// OnConnectResponse, each end the one request they are handling.
void CCommunicationProviderEx::HandleCommunicationError(Fdt::CommunicationError error)
{
    {
        const std::lock_guard lock(m_lock);
        m_connection = {.state = Connection::State::Lost};
    }
    ReportCommunicationError(error);
}

void CCommunicationProviderEx::ReportCommunicationError(Fdt::CommunicationError error)
{
    LogFailure(m_status, SourceLocation(), [&] {
        // The error document travels as the note of the state change, so the instance learns why
        // the connection ended. A failure is logged because the callers are themselves handling an
        // error or an event.
        FollowConnection(CreateCommunicationErrorXml(error, m_status.GetTag(), {}, {}, communicationErrorSchema));
    });
}

/// Another thread may change the connection meanwhile. So this repeats until the state of the instance fits the
/// connection.
void CCommunicationProviderEx::FollowConnection(const Text& note)
{
    Connection::State followed;
    do {
        // Remembers which state this round works for. Say it is Connecting, and the channel aborts
        // during SetState: the connection is then Lost, the comparison at the end fails, and a
        // second round moves the instance from GoingOnline to CommunicationSet.
        followed = GetConnection().state;
        // An instance that has given up its channel doesn't follow the connection any more.
        if (!IsCommunicationSetState(m_status.GetState()))
            return;
        try {
            m_status.SetState(StateFor(followed), note);
        } catch (...) {
            // A failed change matters if the connection is still in the state it was made for. If
            // the connection has moved on, the failure belongs to an outdated state and the next
            // round tries the new one.
            if (GetConnection().state == followed)
                throw;
        }
    } while (GetConnection().state != followed);
}

void CCommunicationProviderEx::FollowConnectionOrLog(const SourceLocation& location)
{
    LogFailure(m_status, location, [&] { FollowConnection(); });
}

// What the channel reports

void CCommunicationProviderEx::OnAbort(const Text& communicationReference) noexcept
{
    Requests open;
    {
        const std::lock_guard lock(m_lock);
        // An abort that names another connection is ignored, such as a late one for a connection
        // that has since been replaced.
        if (!m_isInitialized || communicationReference != m_connection.reference)
            return;
        open = EndConnection(Connection::State::Lost);
    }
    // The instance is moved before the requests are failed, so a thread that wakes up already
    // finds it in CommunicationSet.
    ReportCommunicationError(Fdt::CommunicationError::Abort);
    FailRequests(std::move(open));
}

void CCommunicationProviderEx::OnConnectResponse(const Text& invokeId, const Text& parentInformation,
                                                 const Text& response) noexcept
{
    const SourceLocation location(u"CCommunicationProviderEx::OnConnectResponse");
    CompleteRequest(location, invokeId, response, [&] {
        try {
            // A version that can't be read throws before the connection is touched. The handler
            // below then makes it Lost, and the request ends as failed.
            const SchemaVersion parentVersion = ReadParentVersion(parentInformation);
            const Text reference = LogFailure(m_status, location, [&] { return ReadReference(response); });
            {
                const std::lock_guard lock(m_lock);
                m_parentVersion = parentVersion;
                // The connection may have been aborted meanwhile.
                if (m_connection.state == Connection::State::Connecting)
                    m_connection = {reference.IsEmpty() ? Connection::State::Lost : Connection::State::Connected,
                                    reference};
            }
            // Without a reference the channel has refused, and its own response serves as the
            // note. With one there is nothing to explain and the note is empty.
            FollowConnection(reference.IsEmpty() ? response : Text());
        } catch (...) {
            HandleCommunicationError(Fdt::CommunicationError::NoConnection);
            // Throwing again makes CompleteRequest skip the lines that mark the request as
            // answered.
            throw;
        }
    });
}

void CCommunicationProviderEx::OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept
{
    const SourceLocation location(u"CCommunicationProviderEx::OnDisconnectResponse");
    CompleteRequest(location, invokeId, response, [&] {
        const bool isDone = LogFailure(m_status, location, [&] { return IsWithoutError(response); });
        {
            const std::lock_guard lock(m_lock);
            // When the channel reports an error, the connection still exists and goes back to
            // Connected with its old reference. That is done just while it is Disconnecting, so
            // that an abort in the meantime stays Lost.
            if (isDone)
                m_connection = {};
            else if (m_connection.state == Connection::State::Disconnecting)
                m_connection.state = Connection::State::Connected;
        }
        FollowConnection();
    });
}

void CCommunicationProviderEx::OnTransactionResponse(const Text& invokeId, const Text& response) noexcept
{
    // A transaction doesn't change the connection, so there is nothing to settle before the answer
    // is handed over.
    CompleteRequest(SourceLocation(), invokeId, response, [] {});
}

/// Even when the answer is faulty, the request must end. The connection is updated before the waiting thread continues.
template <typename Settle>
void CCommunicationProviderEx::CompleteRequest(const SourceLocation& location, const Text& invokeId,
                                               const Text& response, const Settle& settle)
{
    // Taking the request out first decides who ends it. If a timeout, an abort or an earlier
    // answer was faster, there is none left and the event has no effect.
    auto request = TakePendingRequest(invokeId);
    if (!request)
        return;
    LogFailure(m_status, location, [&] {
        // If settling throws, the two lines after it are skipped. The request then goes to the
        // waiting thread without a response from this event and without being marked as answered.
        settle();
        request->response = response;
        request->isAnswered = true;
    });
    m_responses.AddResponse(*std::move(request));
}
