#pragma once

#include <cstdint>

/// Which bits of a status byte end the method, and which repeat the command.
struct StatusMask
{
    std::uint8_t abort = 0;
    std::uint8_t retry = 0;
};

/// How the built-ins check the device's answers before the method sees them.
struct CHARTBuiltInMasks
{
    StatusMask responseCode{.abort = 0x50};
    StatusMask deviceStatus{.abort = 0x80};
    /// The device status that comes with the additional status.
    StatusMask moreStatus{.abort = 0x80};
    StatusMask communicationStatus{.abort = 0xFF, .retry = 0xFF};

    void ResetMasks() { *this = {}; }
    /// The method checks all answers itself. A failed communication still ends it.
    void ClearStatusMasks() { responseCode = deviceStatus = moreStatus = {}; }
};
