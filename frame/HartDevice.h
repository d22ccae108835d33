#pragma once

#include <cstdint>
#include <span>
#include <vector>

struct HartReply
{
    std::uint8_t responseCode = 0;
    std::uint8_t deviceStatus = 0;
    std::vector<std::uint8_t> data = {};
};

/// Represents a device at the end of the line.
class IHartDevice
{
public:
    virtual ~IHartDevice() = default;
    virtual HartReply Execute(std::uint8_t command, std::span<const std::uint8_t> data) = 0;
};
