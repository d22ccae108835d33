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

/// What a channel needs to know to find the device.
struct ConnectParameters
{
    Text tag;
    std::uint8_t shortAddress = 0;
    Text systemTag = {};
    /// The version of the requests. A connection lowers it to what the installation and the channel know.
    SchemaVersion schemaVersion = {};
};

/// Turns the requests and events of the communication provider into calls that wait for their answer.
///
/// A wait has no time limit unless it is told one: it ends with the answer, or when the connection is aborted or
/// released.
class CHartAccessSynchron : public IHartAccess
{
public:
    /// The provider must outlive it.
    explicit CHartAccessSynchron(CCommunicationProviderEx& provider) : m_provider(provider) {}

    void SetConnectParameters(const ConnectParameters& parameters);
    /// As set by the last connection.
    ConnectParameters GetConnectParameters() const;

    bool ObtainOwnership(std::chrono::milliseconds timeout) override;
    void ReleaseOwnership() override;
    bool IsConnected() const override;
    void Connect() override;
    HartResponse DataExchange(std::uint8_t command, std::span<const std::uint8_t> data) override;

    void Disconnect(std::chrono::milliseconds timeout = Forever);
    /// How long the current request has been waiting for an answer; 0 when there is none.
    std::chrono::milliseconds GetWaitingTime() const;
    /// Ends whatever is under way, on any thread. What goes wrong is logged.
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
