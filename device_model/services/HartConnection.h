#pragma once

#include <chrono>

class IHartAccess;
class IParameters;

// How often, and how soon, a command is sent again that the device was too busy for.
constexpr int MaximumRepetitions = 11;
constexpr std::chrono::milliseconds RepetitionDelay{200};

/// Owns the HART access to the end of the scope, and has a connection meanwhile.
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
