#pragma once

#include "frame/FastClock.h"
#include "frame/HartDevice.h"
#include "frame/LineTime.h"

/// A device at the end of a line whose time passes: the device goes on while bytes travel, though nobody waits for
/// them.
class TimedLine final : public IHartDevice
{
public:
    /// Both must outlive the line.
    TimedLine(IHartDevice& device, FastClock& clock) : m_device(device), m_clock(clock) {}

    HartReply Execute(std::uint8_t command, std::span<const std::uint8_t> data) override
    {
        HartReply reply = m_device.Execute(command, data);
        m_clock.Skip(
            std::chrono::round<std::chrono::milliseconds>(GetLineTime(command, data.size(), reply.data.size())));
        return reply;
    }

private:
    IHartDevice& m_device;
    FastClock& m_clock;
};
