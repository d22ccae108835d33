#pragma once

#include <cstdint>

/// If one of these bits is set in a status byte, the method ends or the command is repeated.
struct StatusMask
{
    std::uint8_t abort = 0;
    std::uint8_t retry = 0;
};

/// Says how the library checks the device's answers before the method sees them.
struct CHARTBuiltInMasks
{
    StatusMask responseCode{.abort = 0x50};
    StatusMask deviceStatus{.abort = 0x80};
    /// Checks the device status that comes with the additional status.
    StatusMask moreStatus{.abort = 0x80};
    StatusMask communicationStatus{.abort = 0xFF, .retry = 0xFF};

    void ResetMasks() { *this = {}; }
    /// Lets the method check all answers itself. It still ends when the communication fails.
    void ClearStatusMasks() { responseCode = deviceStatus = moreStatus = {}; }
};
