#pragma once

#include <chrono>

class IHartAccess;
class IParameters;

// How often, and after what time, a command is repeated while the device is busy.
constexpr int MaximumRepetitions = 11;
constexpr std::chrono::milliseconds RepetitionDelay{200};

/// Owns the HART access until the end of the scope, and connects it if necessary.
class CAutoHARTAccessRelease
{
public:
    /// Throws a `CBaseException` when others keep the access too long, or when there is no device to connect to.
    CAutoHARTAccessRelease(IHartAccess& access, IParameters& parameters, std::chrono::milliseconds timeout);
    ~CAutoHARTAccessRelease();
    CAutoHARTAccessRelease(const CAutoHARTAccessRelease&) = delete;
    CAutoHARTAccessRelease& operator=(const CAutoHARTAccessRelease&) = delete;

private:
    IHartAccess& m_access;
};
