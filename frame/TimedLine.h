#pragma once

#include "frame/FastClock.h"
#include "frame/HartDevice.h"
#include "frame/LineTime.h"

/// A line on which commands take time: the device goes on working while bytes travel. Nobody has to wait, as the
/// clock is moved forward.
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
