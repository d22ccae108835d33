#pragma once

#include <cstdint>

/// Which bits of a status byte end the method, and which have the command sent again.
struct StatusMask
{
    std::uint8_t abort = 0;
    std::uint8_t retry = 0;
};

/// How the built-ins judge the answers of the device before the method sees them.
struct CHARTBuiltInMasks
{
    StatusMask responseCode{.abort = 0x50};
    StatusMask deviceStatus{.abort = 0x80};
    /// The device status that comes with the additional status.
    StatusMask moreStatus{.abort = 0x80};
    StatusMask communicationStatus{.abort = 0xFF, .retry = 0xFF};

    void ResetMasks() { *this = {}; }
    /// The method judges all that the device answers. A failed communication still ends it.
    void ClearStatusMasks() { responseCode = deviceStatus = moreStatus = {}; }
};
