#pragma once

#include "frame/positioner/DeviceMemory.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// These handle the data of requests and answers as the device sees them. They follow the command tables, but share no
// code with the driver. So a fault on one side shows on the other.

/// Says what is wrong with a request.
struct RequestFault
{
    std::uint8_t responseCode;
    /// This is the item with the fault.
    std::size_t item;
};

/// Stores the data of a request up to the first fault.
std::optional<RequestFault> StoreRequest(DeviceMemory& memory, TransactionItems items,
                                         std::span<const std::uint8_t> data);

std::vector<std::uint8_t> CreateAnswer(const DeviceMemory& memory, TransactionItems items);
