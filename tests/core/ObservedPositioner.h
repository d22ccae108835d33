#pragma once

#include "frame/HartDevice.h"
#include "frame/positioner/SimulatedPositioner.h"

#include <functional>
#include <utility>

/// Lets something happen at the moment when the positioner has carried out a command.
class ObservedPositioner final : public IHartDevice
{
public:
    explicit ObservedPositioner(SimulatedPositioner& positioner) : m_positioner(positioner) {}

    /// The event happens once, after the first command for which the condition holds.
    void After(std::function<bool(std::int32_t command)> isExpected, std::function<void()> event)
    {
        m_isExpected = std::move(isExpected);
        m_event = std::move(event);
    }
    void After(std::int32_t command, std::function<void()> event)
    {
        After([command](std::int32_t sent) { return sent == command; }, std::move(event));
    }

    HartReply Execute(std::uint8_t command, std::span<const std::uint8_t> data) override
    {
        constexpr std::uint8_t extendedCommand = 31;
        const HartReply reply = m_positioner.Execute(command, data);
        const bool isExtended = command == extendedCommand && data.size() >= 2;
        if (m_event && m_isExpected(isExtended ? data[0] << 8 | data[1] : command))
            std::exchange(m_event, {})();
        return reply;
    }

private:
    SimulatedPositioner& m_positioner;
    std::function<bool(std::int32_t)> m_isExpected;
    std::function<void()> m_event;
};
