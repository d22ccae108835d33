#pragma once

#include "framework/hart/HARTXMLExtractor.h"
#include "framework/hart/SchemaVersion.h"
#include "interfaces/HartAccess.h"
#include "platform/text/Text.h"
#include "platform/threads/Clock.h"

#include <mutex>
#include <optional>

class CCommunicationProviderEx;
class SourceLocation;

/// Tells the channel how to find the device.
struct ConnectParameters
{
    Text tag;
    std::uint8_t shortAddress = 0;
    Text systemTag = {};
    /// Requests are written for this version. Connecting lowers it to one that the installation and the channel know.
    SchemaVersion schemaVersion = {};
};

/// Turns the requests and events of the communication provider into calls that wait for their answer.
///
/// Without a time limit, a wait ends only with the answer, or when the connection is aborted or released.
class CHartAccessSynchron : public IHartAccess
{
public:
    /// The provider must outlive this object.
    explicit CHartAccessSynchron(CCommunicationProviderEx& provider) : m_provider(provider) {}

    void SetConnectParameters(const ConnectParameters& parameters);
    /// Returns the parameters with the version that the last connection has set.
    ConnectParameters GetConnectParameters() const;

    bool ObtainOwnership(std::chrono::milliseconds timeout) override;
    void ReleaseOwnership() override;
    bool IsConnected() const override;
    void Connect() override;
    HartResponse DataExchange(std::uint8_t command, std::span<const std::uint8_t> data) override;

    void Disconnect(std::chrono::milliseconds timeout = Forever);
    /// Returns how long the current request has been waiting for an answer, or 0 when there is none.
    std::chrono::milliseconds GetWaitingTime() const;
    /// Ends the connection and every wait for an answer. Any thread may call it. Failures are logged.
    void Abort() override;

private:
    void NoteWait(std::optional<std::chrono::milliseconds> start);
    CHartXMLExtractor WaitForResponse(const SourceLocation& location, const Text& invokeId,
                                      std::chrono::milliseconds timeout = Forever);

    CCommunicationProviderEx& m_provider;
    mutable std::mutex m_lock;
    ConnectParameters m_parameters;
    std::optional<std::chrono::milliseconds> m_waitStart;
};
