#pragma once

#include <chrono>

class IHartAccess;

// While the device is busy, a command is repeated this often, with this delay.
constexpr int MaximumRepetitions = 11;
constexpr std::chrono::milliseconds RepetitionDelay{200};

/// Owns the HART access until the end of the scope, and makes a connection if there is none.
class CAutoHARTAccessRelease
{
public:
    /// Throws a `CBaseException` when others keep the access for too long, and when the connection can't be made.
    CAutoHARTAccessRelease(IHartAccess& access, std::chrono::milliseconds timeout);
    ~CAutoHARTAccessRelease();
    CAutoHARTAccessRelease(const CAutoHARTAccessRelease&) = delete;
    CAutoHARTAccessRelease& operator=(const CAutoHARTAccessRelease&) = delete;

private:
    IHartAccess& m_access;
};
