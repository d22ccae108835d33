#pragma once

#include <chrono>
#include <cstdint>
#include <span>
#include <vector>

/// What came back with the answer to a HART command.
struct CDataExchangeStatus
{
    enum class Kind : std::int32_t
    {
        /// The command failed on its way; the device may not have seen it.
        CommunicationStatus = 0,
        CommandResponse = 1,
    };

    /// A bit for each condition of the device.
    std::uint8_t deviceStatus = 0;
    Kind kind = Kind::CommandResponse;
    /// A response code or a communication status; 0 is success.
    std::uint8_t value = 0;

    bool IsSuccess() const { return kind == Kind::CommandResponse && value == 0; }
    bool IsBusy() const { return kind == Kind::CommandResponse && value == Busy; }

    static constexpr std::uint8_t Busy = 32;
};

struct HartResponse
{
    CDataExchangeStatus status{};
    /// Without the status bytes; empty when there are none.
    std::vector<std::uint8_t> data{};
};

/// Exchanges HART commands with the device, one at a time. Calls wait for the answer; what fails is a `CBaseException`.
class IHartAccess
{
public:
    virtual ~IHartAccess() = default;

    /// Whoever connects or exchanges commands owns the access meanwhile. False when others kept it too long.
    virtual bool ObtainOwnership(std::chrono::milliseconds timeout) = 0;
    virtual void ReleaseOwnership() = 0;

    virtual bool IsConnected() const = 0;
    virtual void Connect() = 0;
    /// Ends the connection at once, whatever is under way. It never throws.
    virtual void Abort() = 0;
    virtual HartResponse DataExchange(std::uint8_t command, std::span<const std::uint8_t> request) = 0;
};
