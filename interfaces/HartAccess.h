#pragma once

#include <chrono>
#include <cstdint>
#include <span>
#include <vector>

/// Tells how a HART command has ended.
struct CDataExchangeStatus
{
    enum class Kind : std::int32_t
    {
        /// The command has failed on its way, so the device may not have received it.
        CommunicationStatus = 0,
        CommandResponse = 1,
    };

    /// Each bit stands for a condition of the device.
    std::uint8_t deviceStatus = 0;
    Kind kind = Kind::CommandResponse;
    /// This is a response code or a communication status, depending on the kind. 0 means success.
    std::uint8_t value = 0;

    bool IsSuccess() const { return kind == Kind::CommandResponse && value == 0; }
    /// Returns whether there was no answer. Some channels report a timeout like this, and others throw.
    bool IsAnswerLost() const { return kind == Kind::CommunicationStatus && value != 0; }
    /// Returns whether the command must be repeated to learn how it ends.
    bool IsBusy() const { return kind == Kind::CommandResponse && (value == Busy || IsDelayed()); }
    /// Returns whether the device has begun to carry out the command, and will say later how it has ended.
    bool IsDelayed() const { return kind == Kind::CommandResponse && (value == Begun || value == StillRunning); }

    static constexpr std::uint8_t Busy = 32;
    static constexpr std::uint8_t Begun = 33;
    static constexpr std::uint8_t StillRunning = 34;
};

struct HartResponse
{
    CDataExchangeStatus status{};
    /// This holds the bytes after the status bytes.
    std::vector<std::uint8_t> data{};
};

/// Exchanges HART commands with the device, one at a time. Calls wait for the answer, and throw a `CBaseException` when
/// they fail.
class IHartAccess
{
public:
    virtual ~IHartAccess() = default;

    /// Own the access while you connect or exchange commands. Returns false when another thread has kept it too long.
    virtual bool ObtainOwnership(std::chrono::milliseconds timeout) = 0;
    virtual void ReleaseOwnership() = 0;

    virtual bool IsConnected() const = 0;
    virtual void Connect() = 0;
    /// Ends the connection at once, even during an exchange. It never throws.
    virtual void Abort() = 0;
    virtual HartResponse DataExchange(std::uint8_t command, std::span<const std::uint8_t> request) = 0;
};
