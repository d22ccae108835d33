#pragma once

#include "framework/hart/CommunicationEventsProxy.h"
#include "framework/hart/ResponseBuffer.h"
#include "framework/hart/SchemaVersion.h"
#include "interfaces/FdtCondition.h"
#include "interfaces/FdtEnumerations.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "platform/com/InterfaceTable.h"
#include "platform/threads/Mutex.h"

#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <string_view>

class IDTMStatus;
class IFdtInterfaceAccess;
class SourceLocation;

struct Connection
{
    enum class State
    {
        None,
        Connecting,
        Connected,
        Disconnecting,
        /// The channel has refused or aborted the connection.
        Lost,
    };

    State state = State::None;
    /// The channel has given the connection this name.
    Text reference = {};
};

/// Manages an instance's connection to its channel.
///
/// The channel answers a request by an event. A thread waits for the answer with `WaitForResponse`. Every request ends
/// exactly once: it is answered, refused or aborted, or ends with the provider. The connection is kept here, and the
/// state of the instance follows it:
///
///     what happens            connection       state of the instance   who waits for a request gets
///     a connect is sent       Connecting       GoingOnline
///     - answered              Connected        Online                  the answer
///     - without a reference   Lost             CommunicationSet        the answer
///     - and something fails   Lost             CommunicationSet        a failed request
///     - refused               Lost             CommunicationSet        an exception instead of a wait
///     - given up              None             CommunicationSet        TimedOut
///     a disconnect is sent    Disconnecting    GoingOffline
///     - answered              None             CommunicationSet        the answer
///     - failed                Connected        Online                  the answer
///     - refused, given up     Connected        Online                  an exception, TimedOut
///     a transaction           as it was        as it was               the answer, an exception, TimedOut
///     the channel aborts      Lost             CommunicationSet        a failed request
///     `Abort`                 None             CommunicationSet        a failed request
///     `Terminate`             None             CommunicationSet        a failed request
///
/// Any thread may use the provider, except for `Initialize`. No lock is held while the channel or the instance is
/// called.
class CCommunicationProviderEx : private ICommunicationEventSink
{
public:
    enum class Answers
    {
        One,
        /// The request stays open until it is reset or aborted.
        Many,
    };

    /// Both must outlive the provider.
    CCommunicationProviderEx(IDTMStatus& status, IFdtInterfaceAccess& frame);
    ~CCommunicationProviderEx() override;

    /// Call it on the frame's thread when the frame has supplied a channel.
    void Initialize();
    /// Ends the connection and every wait. No event arrives after it.
    void Terminate();

    // These return when the channel has accepted the request, and throw when it refuses.
    void ConnectRequest(const Text& invokeId, const Text& protocolId, const Text& request);
    void DisconnectRequest(const Text& invokeId, const Text& request);
    void TransactionRequest(const Text& invokeId, const Text& request, Answers answers = Answers::One);
    void SequenceBegin(const Text& sequence);
    void SequenceStart(const Text& sequence);
    void SequenceEnd(const Text& sequence);

    Text GetSupportedProtocols() const;

    /// Fails every open request, then tells the channel.
    void Abort(const Text& abort);
    /// Forgets all responses and fails every open request. The connection stays.
    void ResetConnection();

    /// After a timeout, a late answer is dropped.
    WaitResult WaitForResponse(const Text& invokeId, RequestItem& request, std::chrono::milliseconds timeout = Forever);

    bool IsConnected() const;
    Connection GetConnection() const;
    /// Returns 0.0.0.0 until a channel has told its version.
    SchemaVersion GetParentSchemaVersion() const;

    /// Own the provider for a whole exchange, so that only one thread at a time talks to the device.
    bool ObtainOwnership(std::chrono::milliseconds timeout) { return m_ownership.Wait(timeout); }
    void ReleaseOwnership() { m_ownership.Release(); }

private:
    using Requests = std::map<Text, RequestItem>;
    using SequenceMethod = HRESULT (IFdtCommunication::*)(const Text& sequence, VariantBool* accepted);

    void OnAbort(const Text& communicationReference) noexcept override;
    void OnConnectResponse(const Text& invokeId, const Text& parentInformation, const Text& response) noexcept override;
    void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept override;
    void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept override;

    template <typename Settle>
    void CompleteRequest(const SourceLocation& location, const Text& invokeId, const Text& response,
                         const Settle& settle);

    void CreateEventsProxy();
    void ReleaseEventsProxy();

    ComPtr<IFdtCommunication> GetChannel(const SourceLocation& location, FdtCall call) const;
    template <typename Call>
    void Send(const SourceLocation& location, const RequestItem& request, std::u16string_view message,
              const Text& document, const Call& call);
    void SendSequence(const SourceLocation& location, FdtCall call, SequenceMethod method, const Text& sequence);
    void LogRequest(const SourceLocation& location, std::u16string_view message, const Text& document) const;

    void RegisterPendingRequest(const SourceLocation& location, const RequestItem& request);
    std::optional<RequestItem> TakePendingRequest(const Text& invokeId);
    void CancelPendingRequest(const Text& invokeId);
    bool IsPendingRequestKept(const Text& invokeId) const;
    void FailRequests(Requests requests);

    /// Returns the requests that were open. Call it under the lock, so that no new request slips in.
    Requests EndConnection(Connection::State state);
    void HandleCommunicationError(Fdt::CommunicationError error);
    void ReportCommunicationError(Fdt::CommunicationError error);
    /// Moves the instance to the state that fits the connection. The note says why a connection has ended.
    void FollowConnection(const Text& note = {});
    void FollowConnectionOrLog(const SourceLocation& location);

    IDTMStatus& m_status;
    IFdtInterfaceAccess& m_frame;
    Threading::CMutex m_ownership;
    CResponseBuffer m_responses;

    ComPtr<IEventsProxyControl> m_eventsProxy;
    std::atomic<InterfaceCookie> m_events = 0;

    mutable std::mutex m_lock;
    bool m_isInitialized = false;
    Connection m_connection;
    SchemaVersion m_parentVersion;
    Requests m_pendingRequests;
};
