/*
 * Turns the channel's asynchronous requests into blocking calls. Connect, Disconnect and
 * DataExchange each create a new invoke id, send a document from CHartXMLBuilder through the
 * provider, and wait in WaitForResponse for the answer with that id. Their errors leave as
 * exceptions that carry the method's location, while Abort only logs. The lock guards the connect
 * parameters and the start of the wait, and is not held during a wait, so other threads can call
 * GetWaitingTime meanwhile.
 */
#include "framework/hart/HartAccessSynchron.h"

#include "framework/hart/CommunicationProviderEx.h"
#include "framework/hart/HARTXMLBuilder.h"
#include "interfaces/FdtProtocols.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

namespace {

constexpr SchemaVersion firstWithSystemTag{1, 2, 1, 0};

Text CreateInvokeId()
{
    // This leaves out the braces.
    return CStringUtilities::ToLower(Guid::Create().ToString().substr(1, 36));
}

/// Returns the version that the installed schema adds to every document, or 0.0.0.0 without a schema or a version.
SchemaVersion GetOwnSchemaVersion()
try {
    // The builder never writes schemaVersion, so a value found on the FDT element comes from
    // validating against the schema. The tag and the address are only fillers for a complete
    // request.
    const Xml::Document document =
        GetXMLLoader().LoadFromString(CHartXMLBuilder::BuildConnectRequest(u"tag", 1, {}), Validation::On);
    return SchemaVersion::Parse(CXMLUtilities::GetAttributeValue(document, u"//FDT", u"schemaVersion"));
} catch (...) {
    return {};
}

} // namespace

void CHartAccessSynchron::SetConnectParameters(const ConnectParameters& parameters)
{
    const std::lock_guard lock(m_lock);
    m_parameters = parameters;
}

ConnectParameters CHartAccessSynchron::GetConnectParameters() const
{
    const std::lock_guard lock(m_lock);
    return m_parameters;
}

bool CHartAccessSynchron::ObtainOwnership(std::chrono::milliseconds timeout)
{
    return m_provider.ObtainOwnership(timeout);
}

void CHartAccessSynchron::ReleaseOwnership()
{
    m_provider.ReleaseOwnership();
}

bool CHartAccessSynchron::IsConnected() const
{
    return m_provider.IsConnected();
}

void CHartAccessSynchron::Connect()
{
    const SourceLocation location(u"CHartAccessSynchron::Connect");
    try {
        // The reset comes before the request, so that the state checked after the wait is not left
        // over from an earlier connection.
        m_provider.ResetConnection();
        // Works on a copy, so that another thread calling SetConnectParameters can't change the
        // values halfway through the request.
        const ConnectParameters parameters = GetConnectParameters();
        const SchemaVersion version = std::min(parameters.schemaVersion, GetOwnSchemaVersion());
        const Text request = CHartXMLBuilder::BuildConnectRequest(
            parameters.tag, parameters.shortAddress, version >= firstWithSystemTag ? parameters.systemTag : Text());

        const Text invokeId = CreateInvokeId();
        m_provider.ConnectRequest(invokeId, Fdt::HartProtocol, request);
        WaitForResponse(location, invokeId);
        // An answer alone doesn't mean success; the provider's connection state decides.
        if (m_provider.GetConnection().state != Connection::State::Connected)
            throw CBaseException(location, ErrorCode::NotConnected);

        const std::lock_guard lock(m_lock);
        // Stored only after a successful connection. The next Connect starts from this lowered
        // version, and only SetConnectParameters can raise it again.
        m_parameters.schemaVersion = std::min(version, m_provider.GetParentSchemaVersion());
    } catch (...) {
        throw CaptureCurrentException(location);
    }
}

void CHartAccessSynchron::Disconnect(std::chrono::milliseconds timeout)
{
    const SourceLocation location(u"CHartAccessSynchron::Disconnect");
    try {
        const Text invokeId = CreateInvokeId();
        m_provider.DisconnectRequest(invokeId,
                                     CHartXMLBuilder::BuildDisconnectRequest(m_provider.GetConnection().reference));
        WaitForResponse(location, invokeId, timeout);
    } catch (...) {
        throw CaptureCurrentException(location);
    }
}

HartResponse CHartAccessSynchron::DataExchange(std::uint8_t command, std::span<const std::uint8_t> data)
{
    const SourceLocation location(u"CHartAccessSynchron::DataExchange");
    try {
        const Text invokeId = CreateInvokeId();
        m_provider.TransactionRequest(
            invokeId, CHartXMLBuilder::BuildDataExchangeRequest(command, m_provider.GetConnection().reference, data));
        const CHartXMLExtractor response = WaitForResponse(location, invokeId);
        // The invoke id has matched by now, but the answer must also name the same command. A
        // response with command 0 to a request with command 3 is refused.
        if (response.GetCommandNumber() != command)
            throw CBaseException(location, ErrorCode::InvalidCommunicationData,
                                 u"Mismatch of request and response command number.");
        return {response.GetStatus(), response.GetResponseData()};
    } catch (...) {
        throw CaptureCurrentException(location);
    }
}

void CHartAccessSynchron::Abort()
{
    try {
        m_provider.Abort(CHartXMLBuilder::BuildAbort(m_provider.GetConnection().reference));
    } catch (...) {
        LogCurrentException(u"");
    }
}

std::chrono::milliseconds CHartAccessSynchron::GetWaitingTime() const
{
    const std::lock_guard lock(m_lock);
    // With a start at 1000 ms and a clock at 1250 ms, this returns 250 ms.
    return m_waitStart ? GetClock().Now() - *m_waitStart : std::chrono::milliseconds();
}

void CHartAccessSynchron::NoteWait(std::optional<std::chrono::milliseconds> start)
{
    const std::lock_guard lock(m_lock);
    m_waitStart = start;
}

CHartXMLExtractor CHartAccessSynchron::WaitForResponse(const SourceLocation& location, const Text& invokeId,
                                                       std::chrono::milliseconds timeout)
{
    RequestItem request;
    NoteWait(GetClock().Now());
    const WaitResult result = m_provider.WaitForResponse(invokeId, request, timeout);
    NoteWait(std::nullopt);
    // A wait can also end with a request that failed, which is received but not answered. The
    // details tell the cases apart: 0 is a timeout, and 3 is a received request without an answer.
    if (result != WaitResult::Received || !request.isAnswered)
        throw CBaseException(location, ErrorCode::NoResponse, Format(u"%d", static_cast<int>(result)));

    CHartXMLExtractor response(request.response);
    // A communication error arrives as a regular answer, so it shows only after parsing. The
    // details keep the whole response document.
    if (response.IsCommunicationError())
        throw CBaseException(location, ErrorCode::FdtCommunicationError, request.response);
    return response;
}
